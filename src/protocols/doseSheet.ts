/**
 * The built-in doses on one sheet, for a clinician to check and sign: whatever the app shows for a child's weight, and
 * nothing else.
 */
import type {QuestionDefinition} from '@/scenariomodel/types';

import {CodeBlueProtocolPediatric} from './definitions';
import {calculationsByName, doseOf, joulesOf} from './dosage';
import type {PALSBand, PALSCalculation, PALSMetadata} from './types';

/** Most lie between the borders of the bands, and give doses that have to be rounded. */
const WEIGHTS = [0.5, 3, 4.1, 7.5, 12.5, 23.7, 41, 70];
/** Above every highest dose. */
const HEAVIEST = 10_000;

/**
 * The two shock questions by calculation name. Whatever is listed here goes to the table of
 * energies and stays out of both tables of drugs.
 */
const SHOCKS: Record<string, string> = {301: 'Shock in the code', 905: 'Shock before the code'};

const questions = new Map(
  CodeBlueProtocolPediatric.steps.flatMap((step) =>
    step.questions.map((question) => [question.id, question]),
  ),
);

/** The question that shows a dose: "202_ivio" is a dose of question 202. */
const questionOf = ({calc_name}: PALSCalculation): QuestionDefinition | undefined =>
  questions.get(parseInt(calc_name, 10));

/**
 * Without a question in the pediatric protocol a calculation is left off the sheet. nameOf and
 * routeOf assert that the question exists, so call them only for what has passed here.
 */
const isShown = (calculation: PALSCalculation): boolean => {
  const question = questionOf(calculation);
  // A note alone is enough: a drug without any figures still gets its row.
  return !!question && !question.noWeightDose && !!(calculation.display || calculation.more_info);
};

const nameOf = (calculation: PALSCalculation): string => {
  const {medication, text = ''} = questionOf(calculation)!;
  return medication ? `${medication} timer` : text;
};

function routeOf(calculation: PALSCalculation): string {
  const {text = '', groups = []} = questionOf(calculation)!;
  if (groups.includes('Titratable Infusions')) return 'infusion';
  // Only the suffix after the digits counts: "202_ivio" leaves "_ivio" and gives "IV/IO", while
  // "203" leaves an empty text and falls through to the wording of the question.
  const timerRoute = {_ivio: 'IV/IO', _ett: 'ETT'}[calculation.calc_name.replace(/^\d+/, '')];
  return timerRoute ?? /IV\/IO|ETT/.exec(text)?.[0] ?? '';
}

/**
 * Doses contain a bar themselves, as in "0.125mg | 1.25ml", which would split the cell if it
 * weren't escaped. Null and undefined become empty cells, but 0 stays "0".
 */
const line = (cells: readonly unknown[]) =>
  `| ${cells.map((cell) => String(cell ?? '').replaceAll('|', '\\|')).join(' | ')} |`;

/**
 * Each row gets an empty last cell to tick by hand, and the empty line at the end closes the table
 * before the next heading.
 */
const tableOf = (head: readonly string[], rows: readonly (readonly unknown[])[]): string[] => [
  line([...head, 'Checked']),
  line([...head, ''].map(() => '---')),
  ...rows.map((row) => line([...row, ''])),
  '',
];

/** A band of a single weight covers the whole kilogram. */
const weightsUpTo = ({weight_min: min, weight_max: max}: PALSBand) => (min === max ? max + 0.99 : max);

/**
 * An undefined size passes through and ends as an empty cell, so "none" and "not stated" remain
 * distinct.
 */
const size = (value: number | undefined) => (value === -1 ? 'none' : value);

export function doseSheet(table: PALSMetadata): string {
  const calculations = calculationsByName(table.calculations);
  const doseFor = (name: string, weight: number) => doseOf(table, calculations, name, weight);
  const shown = table.calculations.filter(isShown);
  const drugs = shown.filter(({calc_name}) => !SHOCKS[calc_name]);
  const kilograms = WEIGHTS.map((weight) => `${weight} kg`);

  const byWeight = drugs
    .filter(({calc}) => calc)
    .map((drug) => {
      const doses = WEIGHTS.map((weight) => doseFor(drug.calc_name, weight));
      // Labels and note are read once, from the dose for the first weight; only the figures differ
      // from column to column.
      const {dosage, concentration, moreInfo} = doses[0]!;
      // At 10,000 kg the formula runs far past its limit, so the result is the limit as the app
      // would print it: 5 mg/kg capped at 300 mg reads "300mg | 6ml".
      const highest = drug.max_calc_value ? doseFor(drug.calc_name, HEAVIEST).calcResult : '';
      const figures = doses.map(({calcResult}) => calcResult);
      return [nameOf(drug), routeOf(drug), concentration, dosage, highest, ...figures, moreInfo];
    });
  const alwaysTheSame = drugs
    .filter(({calc}) => !calc)
    .map((drug) => {
      const {concentration, calcResult, moreInfo} = doseFor(drug.calc_name, WEIGHTS[0]!);
      return [nameOf(drug), routeOf(drug), concentration, calcResult, moreInfo];
    });

  const energies = shown
    .filter(({calc_name}) => SHOCKS[calc_name])
    .flatMap(({calc_name: name}) => {
      // Every weight must yield energies here, since a null would throw as soon as its choices are
      // read.
      const joules = WEIGHTS.map((weight) => joulesOf(doseFor(name, weight), weight)!);
      // Three rows for each shock: choices of 30 and 50 with a range from 50 to 125 fill one
      // column with "30J", "50J" and "50-125J".
      return [
        [SHOCKS[name], 'first choice, 2 J/kg', ...joules.map(({choices}) => `${choices[0]}J`)],
        [SHOCKS[name], 'second choice, 4 J/kg', ...joules.map(({choices}) => `${choices[1]}J`)],
        [
          SHOCKS[name],
          'recommended for a typed amount, 4 to 10 J/kg',
          ...joules.map(({lowest, highest}) => `${lowest}-${highest}J`),
        ],
      ];
    });

  // Doses that a band sets for itself are worked out at its lower border, a weight that belongs to
  // the band.
  const ownDoses = (band: PALSBand) =>
    (band.calculations ?? [])
      .filter(isShown)
      .map((own) => `${nameOf(own)} ${doseFor(own.calc_name, band.weight_min).calcResult}`)
      .join(', ');
  const bands = table.bands.map((band) => [
    `${band.weight_min} to ${weightsUpTo(band)} kg`,
    [band.color_name, band.weight_range].filter(Boolean).join(' '),
    ...[band.ett_uncuffed, band.ett_cuffed, band.lma, band.igel].map(size),
    ownDoses(band),
  ]);

  // The test compares this text with the stored sheet character by character, so a changed blank
  // line or heading counts as much as a changed dose.
  return [
    '# Built-in pediatric doses',
    '',
    'What the app recommends for a child when the hospital has sent no table of its own. Names, routes and notes are',
    'those that the app shows; where the route is empty, it names none.',
    '',
    '## Energies of a shock',
    '',
    ...tableOf(['Shock', 'Energy', ...kilograms], energies),
    '## Doses by weight',
    '',
    ...tableOf(['Drug', 'Route', 'Strength', 'Dose', 'Highest', ...kilograms, 'Note'], byWeight),
    '## The same for every weight',
    '',
    ...tableOf(['Drug', 'Route', 'Strength', 'Dose', 'Note'], alwaysTheSame),
    '## Length tape and airway sizes',
    '',
    ...tableOf(
      ['Weight', 'Tape', 'Tube, uncuffed', 'Tube, cuffed', 'LMA', 'iGel', 'Doses of its own'],
      bands,
    ),
    'Checked by (name, title, date, signature):',
    '',
  ].join('\n');
}
