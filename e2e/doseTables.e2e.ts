/** A child's code of 10 kg by each table of doses that the hospital may have. The expected doses are worked out by hand. */
import {button, expect, test} from './app';
import {analyze, enterWeight, findArrest, option, passes, startCode, startCycle} from './code';

/**
 * The formulas between the double bars fill %C1%, %C2% and so on in turn. For 10 kg this gives 10
 * * 5 = 50 and 10 / 5 = 2, shown as 50mg | 2ml.
 */
const AMIODARONE = {calc_name: '203', calc: '%KG% * 5||%KG% / 5', display: '%C1%mg | %C2%ml'};
/**
 * For 10 kg, 202_ivio gives 0.1 twice. 301 gives 20, 40, 40 and 100: the two energies offered,
 * then the ends of the range. 41501 gives 0.2.
 */
const others = [
  {calc_name: '202_ivio', calc: '%KG% * .01||%KG% * .01', display: '%C1%mg | %C2%ml'},
  {calc_name: '301', calc: '%KG% * 2||%KG% * 4||%KG% * 4||%KG% * 10', display: '%C1%||%C2%||%C3%||%C4%'},
  {calc_name: '41501', calc: '%KG% * .02', display: '%C1%mg'},
];
const calculations = [...others, AMIODARONE];
/**
 * A band goes before the general formula. 10 kg is its lower end and counts as inside, so 41501
 * gives 0.5mg instead of 0.2mg.
 */
const bands = [{weight_min: 10, weight_max: 12, calculations: [{calc_name: '41501', calc: '.5'}]}];
/**
 * This table is valid and not empty, but has no dose in it. The built-in doses must then be used,
 * with the notice that says so.
 */
const comments = [{calc_name: 'quick_comments_pals', calc: '1', display: 'Backboard'}];

const OWN = {
  energies: ['20J (2J/kg)', '40J (4J/kg)'],
  range: 'Rec 40-100J',
  epinephrine: '0.1mg | 0.1ml',
  amiodarone: '50mg | 2ml',
  atropine: 'Rec: 0.5mg',
  isStandard: false,
};
/**
 * The same child by the app's own table. The second energy, the range and the volumes differ from
 * OWN, so a mix of the two tables would be noticed.
 */
const BUILT_IN = {
  energies: ['20J (2J/kg)', '50J (4J/kg)'],
  range: 'Rec 50-100J',
  epinephrine: '0.1mg | 1ml',
  amiodarone: '50mg | 1ml',
  atropine: 'Rec: 0.2mg | 2ml',
  isStandard: true,
};

/**
 * Each row changes one thing. Without its formula amiodarone has no dose, and must not borrow the
 * built-in one. Without bands atropine falls back to 10 * .02 = 0.2mg. The cut text is no longer
 * valid JSON and leads to the built-in doses. With null the doses are the same, but there is no
 * notice, as the hospital has no table that was passed over.
 */
const tables: [what: string, PalsMetadata: string | null, expected: typeof OWN][] = [
  ['a whole table', JSON.stringify({bands, calculations}), OWN],
  [
    'a table without amiodarone',
    JSON.stringify({bands, calculations: others}),
    {...OWN, amiodarone: 'No calculated dose'},
  ],
  ['a table without bands', JSON.stringify({bands: [], calculations}), {...OWN, atropine: 'Rec: 0.2mg'}],
  ['quick comments only', JSON.stringify({bands: [], calculations: comments}), BUILT_IN],
  ['a text that is cut off', JSON.stringify({bands, calculations}).slice(0, -9), BUILT_IN],
  ['no table', null, {...BUILT_IN, isStandard: false}],
];

for (const [what, PalsMetadata, expected] of tables)
  test(`a child of 10 kg by ${what}`, async ({app, server, sentEvent}) => {
    // The account has to hold the table before the code starts, so that its doses come from this
    // row.
    await server.control('/account', {email: 'ann@north.example', info: {PalsMetadata}});
    await startCode(app);
    await findArrest(app, 'Pediatric (Weight-Based)');
    await startCycle(app);
    await enterWeight(app, '10');
    await expect(app.getByText('Standard doses')).toHaveCount(expected.isStandard ? 1 : 0);

    await analyze(app, 'Defib');
    await passes(app, 1);
    await button(app, 'VFIB').click();
    await passes(app, 1);
    await button(app, 'Return to Compressions').click();
    await passes(app, 1);
    for (const energy of expected.energies)
      await expect(app.getByRole('radio', {name: energy, exact: true})).toBeVisible();
    await expect(app.getByText(expected.range)).toBeVisible();
    // The second energy is the one that differs between the tables, so its button is found only if
    // the right table was used.
    await app.getByRole('radio', {name: expected.energies[1], exact: true}).click();
    await button(app, 'Done').click();
    await passes(app, 1);
    await button(app, 'Clear and Deliver Shock').click();
    await passes(app, 1);
    await startCycle(app);

    for (const [name, id, dose] of [
      ['Epinephrine', 202, expected.epinephrine],
      ['Amiodarone', 203, expected.amiodarone],
    ] as const) {
      await button(app, `Unlock ${name}`).click();
      await button(app, 'Ok').click();
      await expect(option(app, id, 'dose')).toHaveText(dose);
      await option(app, id, 'start').click();
      await passes(app, 1);
    }
    await button(app, 'Interventions').click();
    await passes(app, 1);
    await app.getByTestId('group-Meds').click();
    await app.getByTestId('MedSearch').fill('atropine');
    // The match has to be exact: Rec: 0.2mg is also the beginning of the built-in Rec: 0.2mg |
    // 2ml.
    await expect(app.getByText(expected.atropine, {exact: true})).toBeVisible();

    // The message stands on the screen in place of a dose, and the event must hold an empty text
    // instead. Real doses don't contain it and stay as they are.
    const amiodarone = expected.amiodarone.replace('No calculated dose', '');
    await expect.poll(sentEvent).toMatchObject({
      answers: {
        202: {history: [{dosage: expected.epinephrine}]},
        203: {history: [{dosage: amiodarone}]},
      },
    });
  });
