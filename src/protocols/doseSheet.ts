/** The built-in doses on one sheet, for a clinician to check and sign. */
import {CodeBlueProtocolPediatric} from './definitions';
import {calculationsByName, doseOf} from './dosage';
import type {PALSCalculation, PALSMetadata} from './types';

const WEIGHTS = [3, 10, 20, 40, 70];

const questions = new Map(
  CodeBlueProtocolPediatric.steps.flatMap((step) =>
    step.questions.map((question) => [question.id, question]),
  ),
);

/** The drug as the app names it, else by the table's own label. */
function nameOf({calc_name, medname, med_name}: PALSCalculation): string {
  const question = questions.get(parseInt(calc_name, 10));
  return String(question?.shockText ?? question?.text ?? question?.medication ?? medname ?? med_name ?? '');
}

const row = (cells: readonly string[]) =>
  `| ${cells.map((cell) => cell.replaceAll('|', '\\|')).join(' | ')} |`;

export function doseSheet(table: PALSMetadata): string {
  const calculations = calculationsByName(table.calculations);
  const head = [
    'Calculation',
    'Drug',
    'Per kg',
    'Stock',
    ...WEIGHTS.map((kg) => `${kg} kg`),
    'Note',
    'Checked',
  ];
  const lines = table.calculations.map((calculation) => {
    const doses = WEIGHTS.map((kg) => doseOf(table, calculations, calculation.calc_name, kg));
    const [{dosage, concentration, moreInfo}] = doses as [(typeof doses)[0]];
    const texts = doses.map(({calcResult}) => [calcResult].flat().join(', '));
    return row([calculation.calc_name, nameOf(calculation), dosage, concentration, ...texts, moreInfo, '']);
  });
  return [
    '# Built-in pediatric doses',
    '',
    'What the app recommends for a child of each weight when the hospital has sent no table of its own.',
    '',
    row(head),
    row(head.map(() => '---')),
    ...lines,
    '',
    'Checked by (name, title, date, signature):',
    '',
  ].join('\n');
}
