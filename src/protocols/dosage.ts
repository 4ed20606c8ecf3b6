/** What a dose table says for a weight: plain functions over a table that is given. */
import builtIn from './data/dose-table.json';
import {evaluate} from './formula';
import type {PALSCalculation, PALSDoseResult, PALSMetadata, TapeBand, Weight} from './types';

export type CalculationsByName = Readonly<Record<string, PALSCalculation>>;

/** The colour that stands for no band. */
const NO_BAND: TapeBand = Object.freeze({
  band_color: '#1F4357',
  color_name: '',
  weight_range: '',
  weight_min: '',
  weight_max: '',
});

const NO_DOSE: PALSDoseResult = Object.freeze({dosage: '', concentration: '', calcResult: '', moreInfo: ''});

/** The leading number of a weight; phones of some countries write "1,5". NaN for no weight, or one below 0. */
export function readWeight(weight: Weight): number {
  const value = typeof weight === 'number' ? weight : parseFloat(String(weight ?? '').replace(',', '.'));
  return value >= 0 && value < Infinity ? value : NaN;
}

/** A later calculation of the same name replaces an earlier one. */
export function calculationsByName(calculations?: readonly PALSCalculation[] | null): CalculationsByName {
  const byName: Record<string, PALSCalculation> = Object.create(null);
  for (const calculation of calculations ?? []) byName[calculation.calc_name] = calculation;
  return byName;
}

/** Weights are compared in millionths of a kilogram: 7.99 + 0.001 is not 7.991 in floating point. */
const millionths = (kilograms: number) => Math.round(kilograms * 1e6);

export function bandOf({bands}: Pick<PALSMetadata, 'bands'>, weight: Weight): TapeBand {
  const kilograms = readWeight(weight);
  const found = bands.find(({weight_min: min, weight_max: max}) => {
    if (!(kilograms >= min)) return false;
    // a band of a single weight covers the whole kilogram
    if (min === max && kilograms < max + 1) return true;
    return millionths(kilograms) < millionths(max) + 1000;
  });
  return found ?? NO_BAND;
}

/** Rounds as one does by hand: 0.105 becomes 0.11, although in floating point it is a little less. */
function rounded(value: number, digits: number): number {
  const factor = 10 ** digits;
  return Math.round(Number((value * factor).toPrecision(12))) / factor;
}

/** "0.120" is 0.12, "2.00" is 2. */
export function PALSNumberFormat(value: number, places: number | string): string {
  const digits = Math.min(Math.max(parseInt(String(places), 10) || 0, 0), 20);
  const text = rounded(value, digits).toFixed(digits);
  return text.includes('.') ? text.replace(/\.?0+$/, '') : text;
}

const listOf = (text: unknown, separator: string): string[] => (text ? String(text).split(separator) : []);

const isLimit = (limit: string | undefined): limit is string =>
  limit != null && !['', '-1'].includes(limit.trim());

/** Decimal places that can't be read count as not given. Taking them for none would show 0.3 ml as "0ml". */
const placesOf = (places: string | undefined) => (/^\s*\d+\s*$/.test(places ?? '') ? places! : 2);

/** A little is not nothing, however few places there are. */
function figureText(value: number, places: string | number): string {
  const text = PALSNumberFormat(value, places);
  return value > 0 && !Number(text) ? value.toPrecision(1) : text;
}

/** The limit that a value is beyond. */
function limitOn(value: number, highest?: string, lowest?: string): string | undefined {
  if (isLimit(lowest) && value < Number(lowest)) return lowest;
  return isLimit(highest) && value > Number(highest) ? highest : undefined;
}

/**
 * The place of the figure that names the same amount as this one, or -1: "5mg | 1ml, 10mg | 2ml" has each dose beside
 * its volume, "5-10mg | 1-2ml" has the doses first.
 */
function sameAmount(place: number, display = ''): number {
  if (!/[^|]\|[^|]*ml/.test(display)) return -1;
  return /%C1% ?- ?%C2%/.test(display) ? (place + 2) % 4 : place ^ 1;
}

const limited = (builtIn.calculations as PALSCalculation[]).filter(({max_calc_value}) => max_calc_value);

/**
 * Hospitals' tables mostly lack the limit in figures. The built-in one holds where they have the same note, such as
 * "(max 16mg)", or, without any note, the same formula.
 */
const highestOf = ({max_calc_value, more_info, display, calc_name, calc}: PALSCalculation) =>
  max_calc_value ||
  limited.find(
    (drug) =>
      drug.display === display &&
      (/\d/.test(drug.more_info ?? '')
        ? drug.more_info === more_info
        : drug.calc_name === calc_name && drug.calc === calc),
  )?.max_calc_value;

/** The results of all formulas as texts; nothing when one of them has no figure. */
function figuresOf(calculation: PALSCalculation, weight: number): string[] | null {
  const formulas = (calculation.calc ?? '').split('||');
  if (!formulas[0]) return formulas.map(() => '');
  if (Number.isNaN(weight)) return null;

  const places = listOf(calculation.round_to, ',');
  const highest = listOf(highestOf(calculation), '||');
  const lowest = listOf(calculation.min_calc_value, ',');
  const steps = listOf(calculation.round_up_to, ',').map(Number);

  // a highest dose that can't be read must not mean that there is none
  if ([...highest, ...lowest].some((limit) => isLimit(limit) && Number.isNaN(Number(limit)))) return null;

  const values = formulas.map((formula) => evaluate(formula, weight));
  if (!values.every((value) => value >= 0)) return null;
  const limits = values.map((value, i) => limitOn(value, highest[i], lowest[i]));
  const figures = values.map((value, i) => {
    if (limits[i] !== undefined) return limits[i];
    // a volume follows its dose, also where the table limits the dose alone
    const other = sameAmount(i, calculation.display);
    const share =
      limits[other] !== undefined && values[other]! > 0 ? Number(limits[other]) / values[other]! : 1;
    return figureText(value * share, placesOf(places[i]));
  });
  if (weight > 0 && !figures.every((figure) => Number(figure) > 0)) return null;
  return figures.map((figure) => String(steps.find((step) => step >= Number(figure)) ?? figure));
}

/** Puts the figures where a text names them: %C1% is the first. */
const filled = (text: string, figures: readonly string[]) =>
  figures.reduce((done, figure, i) => done.replace(`%C${i + 1}%`, () => figure), text);

/** Where both ends of a range are limited, "2000-2000mg" is 2000mg. */
const withoutEmptyRanges = (text: string) => text.replace(/(?<![\d.])([\d.]+) ?- ?\1(?![\d.])/g, '$1');

/**
 * The named calculation for a weight. Without a figure for every formula the whole result is empty, and
 * `unreadable` is told: a dose is shown whole or not at all.
 */
export function doseOf(
  table: Pick<PALSMetadata, 'bands'>,
  calculations: CalculationsByName,
  calcName: string | number,
  weight: Weight,
  unreadable: () => void = () => {},
): PALSDoseResult {
  const ofBand = calculationsByName(bandOf(table, weight).calculations)[calcName];
  const ofTable = calculations[calcName];
  if (!ofBand && !ofTable) return NO_DOSE;
  const calculation = {...ofTable, ...ofBand} as PALSCalculation;
  const {display = '', more_info: moreInfo = '', dosage = '', concentration = ''} = calculation;
  if (!display && !moreInfo) return NO_DOSE;

  const figures = figuresOf(calculation, readWeight(weight));
  const texts = figures && display.split('||').map((text) => withoutEmptyRanges(filled(text, figures)));
  if (!texts || texts.some((text) => /%C\d+%/.test(text))) {
    unreadable();
    return NO_DOSE;
  }
  return {
    dosage,
    concentration,
    calcResult: texts.length === 1 ? texts[0]! : texts,
    moreInfo: filled(moreInfo, figures),
  };
}

const HIGHEST_JOULES = 360;
const HIGHEST_JOULES_PER_KG = 10;

/** A dose that is calculated, or was recorded, in several parts is one text. */
export const wholeDose = (dose: string | readonly string[]): string => [dose].flat().join('');

export interface PALSJoules {
  /** 2 and 4 J/kg, the two that can be chosen at once. */
  choices: [number, number];
  /** The recommended range of an amount that is typed. */
  lowest: number;
  highest: number;
}

/**
 * The energies of a child's shock, or nothing when the dose holds none that may be given. The table raises every energy
 * to a step of the defibrillator; the upper end must stay within 10 J/kg all the same.
 */
export function joulesOf({calcResult}: PALSDoseResult, weight: Weight): PALSJoules | null {
  if (typeof calcResult === 'string') return null;
  const [twoPerKg, fourPerKg, lowest, tenPerKg] = calcResult.map((text) => Math.round(Number(text)));
  if (![twoPerKg, fourPerKg, lowest, tenPerKg].every(Number.isFinite)) return null;
  const kilograms = readWeight(weight);
  const perWeight = kilograms > 0 ? Math.floor(kilograms * HIGHEST_JOULES_PER_KG) : HIGHEST_JOULES;
  const limit = Math.min(perWeight, HIGHEST_JOULES);
  if (Math.max(twoPerKg!, fourPerKg!) > limit) return null;
  return {choices: [twoPerKg!, fourPerKg!], lowest: lowest!, highest: Math.min(tenPerKg!, limit)};
}
