/*
 * Enters vitals, drug doses, tests, scores, lines and airways during a code, and checks both the
 * page and the event that has reached the server. The tests act through press and enter, which
 * take care of the wait and of the "done" key, and they address questions by number. What was
 * saved is read through sentEvent, whose answers are polled until they match, while rows picks the
 * entries of step 4 from its document. Those entries are compared as a whole list, so an extra,
 * missing or misplaced one fails the test.
 */
import type {Locator, Page} from '@playwright/test';

import {button, expect, test} from './app';
import {analyze, findArrest, option, passes, startCode, startCompressions} from './code';

/**
 * Takes minutes and seconds within one fixed hour: at('00:10') is 16:00:10 UTC.
 */
const at = (time: string) => `2026-03-05T16:${time}Z`;

/** What the server knows about the interventions. */
const rows = ({document}: any): object[] => document.filter(({step}: {step: number}) => step === 4);

/**
 * Matches an entry by its question and the fields given here. Further fields are ignored, so
 * row(41100, {userdata: '72'}) says nothing about that entry's answer_id.
 */
const row = (question_id: number, fields: object) => expect.objectContaining({question_id, ...fields});

/** Presses a control. Groups ignore presses for a moment after they appear. */
async function press(target: Locator): Promise<void> {
  await passes(target.page(), 1);
  await target.click();
}

const question = (app: Page, id: number) => app.getByTestId(`question-${id}`);
const group = (app: Page, name: string) => press(app.getByTestId(`group-${name}`));

/** Types into a field, and closes the keyboard with "done". */
async function enter(app: Page, id: number, text: string, field = 'first'): Promise<void> {
  // fill replaces what the field holds, so a second call overwrites the first, and an empty text
  // clears the field.
  await option(app, id, field).fill(text);
  await option(app, id, field).press('Enter');
}

/** The drugs among the interventions, a few seconds into a patient's second cycle. */
async function openMeds(app: Page): Promise<void> {
  await startCompressions(app);
  // The rhythm check has to come first: it brings up the choice of rhythm, and the start control
  // of question 200 then begins the second cycle.
  await analyze(app, 'Defib');
  await press(button(app, 'PEA'));
  await press(option(app, 200, 'start'));
  await press(button(app, 'Interventions'));
  await group(app, 'Meds');
}

test('compressions run, and whoever writes the record enters vitals, drugs and tests', async ({
  app,
  sentEvent,
}) => {
  await openMeds(app);
  await app.getByTestId('MedSearch').fill('ATR');
  await expect(app.getByText('1 Results')).toBeVisible();
  // Typed without a leading zero. The answer and the row below both expect '0.5'.
  await enter(app, 41501, '.5');
  await press(button(app, 'Return to Interventions'));

  await group(app, 'Vitals');
  await enter(app, 41102, '120');
  // The two fields make one answer, so "done" in the first moves on to the second instead of
  // ending the entry.
  await expect(option(app, 41102, 'second')).toBeFocused();
  await enter(app, 41102, '80', 'second');
  await passes(app, 2);
  // A new first value with an emptied second one is half a pair. The answer expected below is
  // still '120/80', with a single entry in its history.
  await enter(app, 41102, '130');
  await enter(app, 41102, '', 'second');

  await press(button(app, 'Heart Rhythm'));
  await press(question(app, 41109));
  // Pressed twice, 41112 is chosen and withdrawn again. It must leave no row, while 41109, chosen
  // just before it, keeps its own.
  await press(question(app, 41112));
  await press(question(app, 41112));
  await press(button(app, 'Return to Vitals'));
  await option(app, 41100, 'first').fill('72'); // this field is left while it is being typed
  await press(button(app, 'Return to Interventions'));

  await passes(app, 1);
  await app.getByTestId('group-LabsRadiology').dblclick(); // the second tap must not tick anything
  // 40300 is ticked, and unticked after 40301. Its answer becomes null instead of disappearing,
  // and the document gets no row for it.
  await press(question(app, 40300));
  await press(question(app, 40301));
  await press(question(app, 40300));
  await press(button(app, 'Return to Interventions'));
  await press(app.getByTestId('HeaderBarBack'));
  await expect(option(app, 200, 'time')).toBeVisible();

  // Saving takes a while, so the event is fetched again until it matches. Answers not named here
  // are ignored, but an array has to match in length too, which is how the history of 41102 is
  // held to one entry.
  await expect.poll(sentEvent).toMatchObject({
    answers: {
      40300: null,
      40301: {answer: true},
      41100: {answer: '72'},
      41102: {answer: '120/80', history: [{value: '120/80'}]},
      41109: {answer: [{value: true, time: at('00:10')}]},
      41501: {answer: '0.5'},
    },
  });
  // The rows don't follow the order of entry: 40301 was ticked last and stands second, and 41100
  // stands before 41102 although it was typed after it.
  expect(rows(await sentEvent())).toEqual([
    row(41501, {userdata: '0.5', user_id: 7}),
    row(40301, {answer_id: [28]}),
    row(41100, {userdata: '72'}),
    row(41102, {userdata: '120/80'}),
    row(41109, {answer_id: [null]}),
  ]);
});

test('a typed dose stands in the document and beside its field; the clock of the drug goes by START alone', async ({
  app,
}) => {
  await openMeds(app);
  await app.getByTestId('MedSearch').fill('epinephrine');
  await enter(app, 40435, '1');
  await passes(app, 2);
  await expect(question(app, 40435)).toContainText('1 mg at 10:00');
  // The typed dose is shown beside its own field, yet the timer of 202 still counts none and its
  // clock has not begun.
  await expect(app.getByTestId('MiniMedTimer-202')).toContainText('Doses 0--:--');
  await press(button(app, 'Return to Interventions'));
  await press(app.getByTestId('HeaderBarBack'));
  await press(button(app, 'Epinephrine: 1mg START'));
  await expect(question(app, 202)).toContainText('Doses: 1');

  await press(app.getByTestId('FooterDocument'));
  // One entry comes from the typed dose and one from START.
  await expect(app.getByRole('button', {name: /^Epinephrine, 1 mg/})).toHaveCount(2);
});

test('a dose that is being typed as the cycle ends is none yet; it waits and is finished in the next one', async ({
  app,
  sentEvent,
}) => {
  await startCompressions(app);
  await analyze(app, 'Defib');
  // Runs once in each of the two cycles. It expects the choice of rhythm to be open: analyze has
  // opened it the first time, the end of the cycle the second time.
  const nextCycle = async () => {
    await press(button(app, 'PEA'));
    await press(option(app, 200, 'start'));
    await press(button(app, 'Interventions'));
    await group(app, 'Meds');
    await app.getByTestId('MedSearch').fill('calcium');
    await passes(app, 1);
  };
  await nextCycle();
  // Typed key by key and without Enter, unlike enter(), so the dose is still unfinished when the
  // time runs out.
  await option(app, 40400, 'first').focus();
  await app.keyboard.type('1');
  // Long enough for the cycle to end while the field holds just '1'.
  await passes(app, 120);
  await press(button(app, 'OK'));
  await nextCycle();
  await option(app, 40400, 'first').focus();
  // The '1' has stayed in the field. With the cursor behind it, '000' completes it to '1000'; the
  // history must then hold that value alone, without an entry for the '1'.
  await app.keyboard.press('End');
  await app.keyboard.type('000');
  await press(button(app, 'Return to Interventions'));
  await expect.poll(sentEvent).toMatchObject({answers: {40400: {history: [{value: '1000'}]}}});
});

test('an unstable patient: a coma scale of 13 and the pupils are assessed, changed and saved', async ({
  app,
  sentEvent,
}) => {
  await startCode(app);
  await press(button(app, 'Adult'));
  await press(button(app, 'Respiratory Distress'));
  await press(button(app, 'Yes'));
  await press(button(app, 'Interventions'));
  await group(app, 'Vitals');
  await press(button(app, 'Neurological Function'));

  await press(button(app, 'Glasgow Coma Scale'));
  // Each pair is a part of the scale and the choice made in it. The last pair opens the first part
  // again, and its new choice must replace the old one instead of adding to the sum.
  for (const [response, choice] of [
    [41119, 41123],
    [41120, 41127],
    [41121, 41132],
    [41119, 41122], // the eyes are open now
  ] as const) {
    await press(question(app, response));
    await press(question(app, choice));
  }
  // 4 for the eyes, 4 for 'Confused' and 5 for 'Moves to localized pain' make 13.
  await expect(app.getByText('Total: 13')).toBeVisible();
  await press(button(app, 'Save Assessment'));

  await press(button(app, 'Pupillary Response'));
  await press(button(app, 'Right Pupil'));
  await press(option(app, 41144, 'list'));
  await press(option(app, 41144, 3));
  await press(button(app, 'Add to Pupillary Response'));
  await press(button(app, 'Left Pupil'));
  await press(option(app, 41145, 0));
  await press(button(app, 'Return to Pupillary Response'));
  await press(button(app, 'Save Pupillary Response'));
  await expect(button(app, 'Save Pupillary Response')).toBeDisabled();

  await press(app.getByTestId('FooterUnstable'));
  await expect(app.getByText('Monitor for signs of instability')).toBeVisible();
  // The shape of one part of the scale in the history. The parts stand in the order of the scale,
  // so the eyes come first although they were changed last.
  const score = (text: string, value: number) => ({answer: {scoreTitle: text, score: value}});
  await expect.poll(sentEvent).toMatchObject({
    answers: {
      41116: {
        answer: {
          history: [
            score('Spontaneously', 4),
            score('Confused', 4),
            score('Moves to localized pain', 5),
            {answer: {isScore: true, score: 13}},
          ],
        },
      },
      41138: {answer: [{subAnswers: {41144: {answer: {value: '4 mm', displayQuestion: 'Pupil Size'}}}}]},
      41139: {answer: [{subAnswers: {}}]},
    },
  });
  // Assessments are kept among the answers alone and add no row of step 4 to the document.
  expect(rows(await sentEvent())).toEqual([]);
});

for (const [width, height] of [
  [375, 597],
  [320, 568],
] as const) {
  test(`held upright, a phone of ${width} by ${height} keeps its layout while a dose is typed`, async ({
    app,
  }) => {
    await app.setViewportSize({width, height});
    await openMeds(app);
    await app.getByTestId('MedSearch').fill('AMIO');
    await option(app, 40700, 'first').fill('150');
    // Measures the unit beside the field and the button to go back, which would both shift if the
    // layout shrank with the visible area.
    const places = () =>
      Promise.all(
        [question(app, 40700).getByText('mg/min'), button(app, 'Return to Interventions')].map((one) =>
          one.boundingBox(),
        ),
      );
    const before = await places();
    // The height of visualViewport is read-only, so an own property is laid over it. Of a window
    // 597 high, 293 remain.
    await app.evaluate(() => {
      // the on-screen keyboard
      Object.defineProperty(visualViewport, 'height', {value: innerHeight - 304});
      // Defining a property fires no event, so the page has to be told of the change.
      visualViewport!.dispatchEvent(new Event('resize'));
    });
    await passes(app, 1);
    expect(await places()).toEqual(before);
  });
}

test('after the return of circulation: a line, a mask and its carbon dioxide, then what to set', async ({
  app,
  sentEvent,
}) => {
  await startCode(app);
  await findArrest(app);
  await press(app.getByTestId('EndCode'));
  await press(button(app, 'End'));
  await press(button(app, 'Patient Resuscitated'));
  await press(button(app, 'Interventions'));
  // Presses controls one after the other by their exact aria-label, whatever their role. The order
  // counts, as a choice may bring up the next one.
  const choose = async (...names: string[]) => {
    for (const name of names) await press(app.locator(`[aria-label="${name}"]`));
  };

  await group(app, 'VascularAccess');
  await choose('PIV', 'Add New Site', 'Site', 'AC', 'Left', '18g', 'New', 'Return to Interventions');
  await group(app, 'Airways');
  await app.setViewportSize({width: 360, height: 640});
  await choose('+ Add Airway', 'Airway', 'LMA', '4');
  // the label is visible, so nobody takes this for the size
  await expect(app.getByText('Depth at teeth/gums(cm)')).toBeInViewport();
  await choose('N/A', 'New');
  await app.getByRole('textbox', {name: 'ETCO2'}).fill('35');
  await choose('Return to Interventions');
  await group(app, 'AirwaysVentSettings');
  // With this airway chosen, the settings for BiPAP are not offered, while those of the ventilator
  // are.
  await expect(app.getByTestId('group-BipapSettings')).toBeHidden();
  await group(app, 'VentSettings');
  await enter(app, 41200, '450');
  await choose('Return to Interventions');
  await press(app.getByTestId('HeaderBarBack'));
  await expect(app.getByText('Post-Resuscitation Care')).toBeVisible();

  // One site gives four rows of question 400, one for each choice, and all of them share the
  // userdata '0'. The airway does the same under question 401.
  const line = [55, 64, 68, 32].map((code) => row(400, {answer_id: [code], userdata: '0'}));
  const mask = [34, 43, 99, 32].map((code) => row(401, {answer_id: [code], userdata: '0'}));
  // The reading is kept as JSON text and compared as a string, so the order of its keys and the
  // lack of spaces count. Its site is the '0' that the rows of the mask carry.
  const reading = row(401, {answer_id: [106], userdata: '{"site":"0","data":"35"}'});
  // Ten rows in this order: four for the line, four for the mask, the reading, and the setting.
  expect(rows(await sentEvent())).toEqual([...line, ...mask, reading, row(41200, {userdata: '450'})]);
  await press(app.getByTestId('FooterDocument'));
  await expect(app.getByText('450 mL')).toBeVisible();
});
