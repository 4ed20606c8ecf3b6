/*
 * Leads codes for adults and children through the app and checks what is stored, what is drawn and
 * where things stand on the screen. The helpers bring a page to a stage of the code, and `passes`
 * moves its clock, so the expected times are sums of the waits before them. The later tests press
 * twice, leave the screen or shrink it, because buttons there replace one another in the same
 * place.
 */
import type {Page} from '@playwright/test';

import {button, expect, test} from './app';
import {
  analyze,
  clock,
  enterWeight,
  findArrest,
  joinCompressions,
  option,
  passes,
  startCode,
  startCycle,
} from './code';

const ann = {id: 7, email: 'ann@north.example', name: 'Ann Lee', title: 'RN'};
/**
 * Minutes and seconds since the start at 16:00:00 UTC: `at('01:50')` is 110 seconds into the code.
 */
const at = (time: string) => `2026-03-05T16:${time}Z`;

/** Lists the parts of the page that are redrawn within a second. */
async function drawnInASecond(app: Page): Promise<string[]> {
  // The observer has to outlive this call, since the second passes between two calls to the page.
  // A function can't be returned to the test, so the end of the measurement is left on
  // `globalThis`.
  await app.evaluate(() => {
    const drawn = new Set<string>();
    const note = (changes: MutationRecord[]) =>
      changes.forEach(({target, attributeName}) => {
        // A change of text reports the text node, which has no `closest`, so its parent element is
        // taken.
        const element = target instanceof Element ? target : target.parentElement!;
        const place = element.closest('[data-testid]')?.getAttribute('data-testid');
        // Named by the nearest test id and the attribute. Changes of text or children have no
        // attribute and count as `text`. The set keeps one entry however often a part is redrawn.
        drawn.add(`${place} ${attributeName ?? 'text'}`);
      });
    const observer = new MutationObserver(note);
    observer.observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    });
    Object.assign(globalThis, {
      endSecond: () => {
        // Changes that the observer has not delivered yet would be lost by `disconnect`, so they
        // are fetched first.
        note(observer.takeRecords());
        observer.disconnect();
        return [...drawn].sort();
      },
    });
  });
  await passes(app, 1);
  return app.evaluate(() => (globalThis as any).endSecond());
}

const animations = (app: Page) =>
  app.evaluate(() => document.getAnimations().filter(({playState}) => playState === 'running').length);

test('an adult without a pulse: from the start to the analysis', async ({app, sentEvent}) => {
  await startCode(app);
  // Five seconds pass before each answer: the patient type is stored at 00:05 and the missing
  // pulse at 00:10. The clock counts from the latter, hence 0m:05s after five more seconds.
  await findArrest(app, 'Adult', 5);
  await passes(app, 5);
  await expect(clock(app)).toHaveText('0m:05s');
  await expect(option(app, 201, 1)).toBeDisabled(); // compressions come first

  await startCycle(app);
  await option(app, 201, 1).click({trial: true}); // for a moment, what the press has moved takes none
  // 29 seconds here and one in `drawnInASecond` make 30, so the cycle begun at 00:15 stands at
  // 00:45 with 1m:30s left.
  await passes(app, 29);
  // The list is exact: any other part that is redrawn while nothing happens makes the test fail.
  expect(await drawnInASecond(app)).toEqual([
    'CodeTime text',
    'question-200 stroke-dashoffset',
    'question-200-time text',
    'question-201-charge style', // flashes
  ]);
  await expect(clock(app)).toHaveText('0m:35s');
  await expect(option(app, 200, 'time')).toHaveText('1m:30s');
  // Pressed at 00:45, which becomes `deviceTime`. The charge follows 60 seconds later at 01:45,
  // and the analysis at 01:50.
  await option(app, 201, 1).click();
  await passes(app, 60);
  await option(app, 201, 'charge').click();
  await passes(app, 5);
  await button(app, 'Analyze Now').click();

  const charge = {id: 25, name: 'preChargeDefibrillator', text: 'Pre-Charge Defibrillator'};
  const analysis = {answer: 1, deviceTime: at('00:45'), analyze: at('01:50')};
  // Polled, because the event reaches the server some time after the press. Further fields are
  // allowed in the objects, but the arrays must have exactly these entries.
  await expect.poll(sentEvent).toMatchObject({
    answers: {
      100: {answer: 1, time: at('00:05'), user: ann},
      102: {answer: false, time: at('00:10')},
      103: {history: [{answer: 'start', time: at('00:10')}]},
      200: {
        running: false,
        dosageCount: 1,
        history: [{value: 1, startTime: at('00:15'), cprInProgress: false, user: ann}],
      },
      201: {
        ...analysis,
        history: [
          {...analysis, user: ann},
          {answer: 1, preChargeDefib: {...charge, value: true, time: at('01:45')}, user: ann},
        ],
      },
      204: {answer: [{time: at('01:50'), user: ann}]},
      600: null,
      1001: {answer: false},
    },
  });
});

test('a child of 12.5 kg beside an AED gets epinephrine by its weight', async ({app, sentEvent}) => {
  await startCode(app);
  await button(app, 'Pediatric (Weight-Based)').click();
  await button(app, 'Breathing').click();
  // A slow pulse with instability is treated like none: the clock starts with this answer, at
  // second 0, and shows 0m:41s further down.
  await button(app, '< 60 bpm with instability').click();
  await startCycle(app);
  await passes(app, 10);
  await enterWeight(app, '12.5');
  await passes(app, 10);
  await analyze(app, 'AED');

  await option(app, 301, 'plus').click();
  // One shock leaves the drug locked. After the second one, 20 seconds later, its dose is offered
  // without unlocking.
  await expect(button(app, 'Unlock Epinephrine')).toBeVisible();
  await passes(app, 20);
  await option(app, 301, 'plus').click();
  // 12.5 kg x 0.01 mg = 0.125 mg, and at 0.1 mg per ml that is 1.25 ml.
  await expect(option(app, 202, 'dose')).toHaveText('0.125mg | 1.25ml');
  await option(app, 202, 'start').click();
  await passes(app, 1);
  await expect(option(app, 202, 'time')).toHaveText('2:59');
  await expect(clock(app)).toHaveText('0m:41s');
  // Together with the second before, this makes the full 180 seconds after which the drug can be
  // given again. The code is then at 40 + 180 = 220 seconds, or 03:40.
  await passes(app, 179);
  await expect(option(app, 202, 'start')).toBeVisible();

  await button(app, 'Defib Arrived').click();
  // A cancelled change of device must leave no trace: the history below has exactly two entries,
  // the AED and the one confirmed defibrillator.
  await button(app, 'Cancel').click();
  await button(app, 'Defib Arrived').click();
  await button(app, 'Ok').click();
  const aed = {answer: 0, deviceTime: at('00:20'), analyze: at('00:20')};
  const defib = {answer: 1, deviceTime: at('03:40'), analyze: at('03:40')};
  await expect.poll(sentEvent).toMatchObject({
    answers: {
      102: {answer: false, instability: true},
      201: {...defib, history: [aed, defib]},
      202: {dosageCount: 1, history: [{startTime: at('00:40'), dosage: '0.125mg | 1.25ml', user: ann}]},
      301: {answer: 2, history: [{time: at('00:20')}, {time: at('00:40')}]},
      1000: {answer: '12.5'},
      1001: {answer: true},
    },
  });
});

test('a cycle begins where the thumb is, and keeps its place when the drugs and their seconds come', async ({
  app,
}) => {
  await joinCompressions(app);
  await expect(option(app, 200, 'time')).toHaveText('2m:00s');
  await analyze(app, 'Defib');
  await button(app, 'PEA').click();
  await passes(app, 1); // a double tap on the rhythm must not start a cycle
  // The button to start has to be in the lower part of the screen, where the rhythm was just
  // pressed.
  expect((await option(app, 200, 'start').boundingBox())!.y).toBeGreaterThan(400);
  await startCycle(app);
  const ring = app.getByTestId('question-200');
  // Measured before the drug is given and before the charge appears. The same box is expected
  // again at the end, in position and size.
  const place = await ring.boundingBox();
  await expect(button(app, 'Epinephrine: 1mg START')).toBeVisible();
  await expect.poll(() => animations(app)).toBe(0); // flashing would redraw the page sixty times a second
  await button(app, 'Epinephrine: 1mg START').click();
  await passes(app, 100); // the box for a charge in advance has appeared
  // 180 seconds less the 100 that have passed.
  await expect(option(app, 202, 'time')).toHaveText('1m:20s');
  await expect(option(app, 201, 'charge')).toBeVisible();
  expect(await ring.boundingBox()).toEqual(place);
});

test('a second tap answers no warning that the first one opened, and gives no drug that it unlocked', async ({
  app,
}) => {
  await app.setViewportSize({width: 390, height: 760}); // the button that answers the warning is where the drug was
  await joinCompressions(app);
  await analyze(app, 'Defib');
  await button(app, 'VFIB').click();
  await button(app, 'Return to Compressions').click();
  await app.getByRole('radio', {name: '120J', exact: true}).click();
  await button(app, 'Done').click();
  await button(app, 'Clear and Deliver Shock').click();
  await startCycle(app);
  await passes(app, 1); // a double tap on the cycle must not open a warning
  // A trial press waits until the drug stands still and can be pressed, but doesn't press it.
  // Measured earlier, the box could be out of date.
  await app.getByTestId('question-202').click({trial: true});
  const drug = (await app.getByTestId('question-202').boundingBox())!;
  // Presses a point on the screen rather than a button, so the second tap hits whatever has come
  // to that place after the first.
  const tapTwice = () => app.mouse.dblclick(drug.x + drug.width / 2, drug.y + drug.height / 2);
  await tapTwice();
  await button(app, 'Ok').click({trial: true}); // waits until it takes presses
  // Now the first tap answers the warning and the second falls on the drug it unlocked. The start
  // button still being there shows that no dose was given.
  await tapTwice();
  await expect(button(app, 'Epinephrine: 1mg START')).toBeVisible();
  await button(app, 'Epinephrine: 1mg START').click();
  await expect(app.getByText('Doses: 1')).toBeVisible();
});

test('who looks at the document while the defibrillator is charged comes back to the shock', async ({
  app,
}) => {
  await joinCompressions(app);
  await analyze(app, 'Defib');
  await button(app, 'VFIB').click();
  // Leaves the screen and returns, with a second between the presses. It is called once in each
  // stage: before the return to compressions, at the choice of energy, and before the shock. Each
  // time the next button must still be there.
  const lookAtDocument = async () => {
    await passes(app, 1);
    await app.getByRole('tab', {name: 'Document'}).click();
    await passes(app, 1);
    await app.getByRole('tab', {name: 'Resuscitation'}).click();
    await passes(app, 1);
  };
  await lookAtDocument();
  await button(app, 'Return to Compressions').click();
  await lookAtDocument();
  await app.getByRole('radio', {name: '120J', exact: true}).click();
  await button(app, 'Done').click();
  await lookAtDocument();
  await button(app, 'Clear and Deliver Shock').click();
  await expect(option(app, 200, 'start')).toBeVisible();
});

// The titles hold patient and width but no height, so each pair of these two must be unique.
for (const [patient, width, height] of [
  ['Adult', 320, 568],
  ['Pediatric (Weight-Based)', 320, 568],
  ['Pediatric (Weight-Based)', 844, 390],
] as const) {
  test(`the analysis is in sight when a pulse is lost again: ${patient}, ${width} points wide`, async ({
    app,
  }) => {
    await app.setViewportSize({width, height});
    await joinCompressions(app, patient);
    if (patient !== 'Adult') await enterWeight(app, '12.5');
    // Ending the code and losing the pulse again leads to a new cycle on a screen that already has
    // a history, which leaves less room for the analysis.
    await app.getByTestId('EndCode').click();
    await button(app, 'End').click();
    await button(app, 'Patient Resuscitated').click();
    await button(app, 'Lost Pulse').click();
    await button(app, 'Yes').click();
    await startCycle(app);
    // Waited for first, so that the drugs have taken their place before the button is looked for.
    // A ratio of 1 asks for the whole button, and the check doesn't scroll to it as a click would.
    await expect(button(app, 'Unlock Amiodarone')).toBeVisible();
    await expect(button(app, 'Analyze Now')).toBeInViewport({ratio: 1});
  });
}

test.describe('on a low phone', () => {
  test.use({viewport: {width: 390, height: 600}});

  test('a second tap on "Analyze Now" chooses no rhythm', async ({app}) => {
    await joinCompressions(app, 'Pediatric (Weight-Based)');
    await enterWeight(app, '12.5');
    await app.getByRole('radio', {name: 'Defib', exact: true}).click();
    // The device is chosen by hand above because this press has to be a double one. Its point near
    // the upper edge fixes where the second tap lands once the rhythms have replaced the button.
    await button(app, 'Analyze Now').dblclick({position: {x: 100, y: 8}});
    await expect(app.getByText('Select Rhythm')).toBeVisible();
    // A choice may take effect a little later, so the question is looked for again after a second.
    await passes(app, 1);
    await expect(app.getByText('Select Rhythm')).toBeVisible();
  });

  test("a child's drugs, the charge and the interventions are all in sight", async ({app}) => {
    await app.setViewportSize({width: 320, height: 568});
    await joinCompressions(app, 'Pediatric (Weight-Based)');
    await enterWeight(app, '12.5');
    await analyze(app, 'Defib');
    // The energy is offered as a radio and the others as buttons, so each name is looked up as
    // both. For 12.5 kg, 4 J/kg gives the 50J.
    for (const press of [
      'VFIB',
      'Return to Compressions',
      '50J (4J/kg)',
      'Done',
      'Clear and Deliver Shock',
    ]) {
      await passes(app, 1);
      await button(app, press)
        .or(app.getByRole('radio', {name: press, exact: true}))
        .click();
    }
    await passes(app, 1);
    await startCycle(app);
    await button(app, 'Unlock Epinephrine').click();
    await button(app, 'Ok').click();
    await passes(app, 1);
    await option(app, 202, 'start').click();
    // About 96 seconds into the cycle, when the charge is offered beside the drugs.
    await passes(app, 95);
    for (const shown of [
      option(app, 202, 'dose'),
      button(app, 'Unlock Amiodarone'),
      option(app, 201, 'charge'),
      button(app, 'Interventions'),
    ])
      await expect(shown).toBeInViewport({ratio: 1});
  });
});
