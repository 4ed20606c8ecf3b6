import type {Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, START, test} from './app';
import {analyze, clock, enterWeight, option, passes, startCode, startCycle} from './code';

type Entry = Record<'answer' | 'value' | 'text' | 'time' | 'startTime', unknown>;

/** What the server holds for some questions: each entry with the second at which it was made. */
const recorded = (app: Page, server: TestServer, questions: number[]) => async () => {
  await passes(app, 1); // the phone sends by its own clock
  const [event] = await server.control('/events');
  const second = (time: unknown) => Math.floor((Date.parse(String(time)) - START.getTime()) / 1000);
  const entries = (id: number): Entry[] => {
    const record = event?.scenario.answers[id];
    return record?.history ?? record?.answer ?? [];
  };
  const line = ({answer, value, text, time, startTime}: Entry) =>
    [second(time ?? startTime), text, value ?? answer].filter((part) => part !== undefined).join(' ');
  return Object.fromEntries(questions.map((id) => [id, entries(id).map(line)]));
};

/** From the rhythm to the next cycle. */
async function shock(app: Page, rhythm: string, energy: string): Promise<void> {
  await button(app, rhythm).click();
  await button(app, 'Return to Compressions').click();
  await app.getByRole('radio', {name: energy, exact: true}).click();
  await button(app, 'Done').click();
  await button(app, 'Clear and Deliver Shock').click();
  await startCycle(app);
}

/** Two minutes later the pulse is felt for, and the rhythm looked at. */
async function endCycle(app: Page): Promise<void> {
  await passes(app, 120);
  await expect(app.getByText('Stop Compressions')).toBeVisible();
  await button(app, 'OK').click();
}

async function endByPulse(app: Page): Promise<void> {
  await button(app, 'Has Pulse').click();
  await button(app, 'End').click();
}

test.use({actionTimeout: 4000});

test('an adult: three shocks, both drugs, a pulse that is lost once more, and the staff', async ({
  app,
  server,
}) => {
  await startCode(app);
  await button(app, 'Adult').click();
  await button(app, 'Not Breathing').click();
  await button(app, 'No').click();
  await startCycle(app);
  await passes(app, 20);
  await analyze(app, 'Defib');

  await shock(app, 'VFIB', '120J');
  await endCycle(app); // 140
  await shock(app, 'VTACH', '200J');
  await app.getByTestId('question-202').click();
  await endCycle(app); // 260
  await shock(app, 'VFIB', '360J');
  await app.getByTestId('question-203').click();
  await endCycle(app); // 380
  await endByPulse(app);
  await expect(app.getByText('Resuscitation completed after 6m:20s')).toBeVisible();
  await button(app, 'Patient Resuscitated').click();

  await passes(app, 60);
  await expect(clock(app)).toHaveText('19m:00s');
  await button(app, 'Lost Pulse').click();
  await passes(app, 10);
  await button(app, 'Yes').click(); // 450
  await passes(app, 5);
  await expect(clock(app)).toHaveText('0m:05s');
  await startCycle(app);
  await passes(app, 25);
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click(); // 480
  await expect(app.getByText('Resuscitation completed after 6m:50s')).toBeVisible();
  await button(app, 'Patient Resuscitated').click();
  await app.getByTestId('EndCode').click();
  await button(app, 'Yes').click();

  await option(app, 501, 0).fill('Ann Archer');
  await option(app, 501, 5).fill('Bo Reed');
  await button(app, 'Save').click();
  await expect(app.getByText('Patient', {exact: true})).toBeVisible();

  const shocks = [
    [20, 120],
    [140, 200],
    [260, 360],
  ].flatMap(([second, energy]) => [
    `${second} Return to Compressions`,
    `${second} Charge to ${energy}`,
    `${second} Clear and Deliver Shock`,
  ]);
  await expect.poll(recorded(app, server, [103, 200, 202, 203, 300, 301, 500, 602, 700, 702])).toEqual({
    103: ['0 start', '380 end', '450 start', '480 end'],
    200: ['0 1', '20 2', '140 3', '260 4', '455 5'],
    202: ['140 1'],
    203: ['260 1'],
    300: ['20 1', '140 2', '260 1', '380 0'],
    301: shocks,
    500: ['380 0', '480 0'],
    602: ['440 true'],
    700: ['380 start', '450 end', '480 start', '480 end'],
    702: ['380 true', '480 true'],
  });
});

test('a child of 12.5 kg: an AED first, then a defibrillator, and a death', async ({app, server}) => {
  await startCode(app);
  await button(app, 'Pediatric (Weight-Based)').click();
  await button(app, 'Not Breathing').click();
  await button(app, 'No').click();
  await startCycle(app);
  await enterWeight(app, '12.5');
  await passes(app, 30);
  await analyze(app, 'AED');
  await passes(app, 30);
  await option(app, 301, 'plus').click();
  await button(app, 'Defib Arrived').click();
  await button(app, 'Ok').click(); // 60
  await button(app, 'VFIB').click();
  await button(app, 'Return to Compressions').click();
  await expect(button(app, 'Done')).toBeDisabled();
  await app.getByRole('radio', {name: '50J (4J/kg)'}).click();
  await button(app, 'Done').click();
  await button(app, 'Clear and Deliver Shock').click();
  await startCycle(app);
  await passes(app, 60);
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click(); // 120
  await expect(app.getByText('Resuscitation completed after 2m:00s')).toBeVisible();
  await button(app, 'Patient Deceased').dblclick();
  await expect(app.getByText('Resuscitation Staff')).toBeVisible();
  await expect(clock(app)).toHaveText('-- : --');

  await expect.poll(recorded(app, server, [103, 301, 500])).toEqual({
    103: ['0 start', '120 end'],
    301: [
      '60 Clear and Deliver Shock',
      '60 Return to Compressions',
      '60 Defibrillator Charge to 50',
      '60 Clear and Deliver Shock',
    ],
    500: ['120 1'],
  });
  await button(app, 'Skip').click();
  await expect(app.getByText('Patient', {exact: true})).toBeVisible();
});
