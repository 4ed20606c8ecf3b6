/**
 * The dose table in force: the one that the server sent for the signed-in user's hospital, else the built-in
 * one. When it changes says `scenariomodel/scenario/hospital.ts`.
 */
import * as z from 'zod/mini';

import {Logger} from '@/core/logger';

import builtIn from './data/dose-table.json';
import {bandOf, calculationsByName, doseOf, type CalculationsByName} from './dosage';
import {freeze} from './freeze';
import type {PALSBand, PALSCalculation, PALSDoseResult, PALSMetadata, TapeBand, Weight} from './types';

const text = z.optional(z.string());
/** A field that is null is a field that is absent. */
const withoutNulls = (row: unknown) =>
  row instanceof Object ? Object.fromEntries(Object.entries(row).filter(([, value]) => value !== null)) : row;
const calculation = z.pipe(
  z.transform(withoutNulls),
  z.looseObject({
    calc_name: z.string(),
    calc: text,
    display: text,
    more_info: text,
    round_to: text,
    max_calc_value: text,
    min_calc_value: text,
    round_up_to: text,
    concentration: text,
    dosage: text,
  }),
);
const table = z.looseObject({
  bands: z.array(
    z.looseObject({
      weight_min: z.number(),
      weight_max: z.number(),
      calculations: z.nullish(z.array(calculation)),
    }),
  ),
  calculations: z.array(calculation),
  forQuickCommentsOnly: z.optional(z.undefined()),
});

export const pals_json_bands_master: PALSMetadata = freeze(builtIn);

export const pals_json_map: {master: PALSMetadata} = {master: pals_json_bands_master};
export const pals_calc_map: {calculations: CalculationsByName} = {
  calculations: calculationsByName(pals_json_bands_master.calculations),
};

/** Calculations that were already logged as unreadable: screens evaluate doses on every redraw. */
const logged = new Set<string>();

type Given = Partial<PALSMetadata> | Record<string, unknown> | null | undefined;

const hasTable = (given: Given): boolean => given?.bands != null || given?.calculations != null;

/** Reads the table that a hospital has sent: null if it has none of its own, undefined if it can't be used. */
function readDoseTable(given: Given): PALSMetadata | null | undefined {
  if (!hasTable(given)) return null;
  const checked = table.safeParse(given);
  if (!checked.success) {
    const {path, code} = checked.error.issues[0]!;
    Logger.logWarning(`The hospital's dose table can't be used (${code} at ${path.join('.')})`);
    return undefined;
  }
  return checked.data as unknown as PALSMetadata;
}

/** The others are energies of adults, early epinephrine, comments and tags. */
const isForChildren = ({calc_name}: PALSCalculation) =>
  /^\d/.test(calc_name) && !calc_name.endsWith('_adult');

const hasDose = ({calculations}: Pick<PALSBand, 'calculations'>): boolean =>
  (calculations ?? []).some((each) => isForChildren(each) && !!each.display);

/**
 * A table without doses for children gets those of another one. Any other table holds as it was sent. The usual bands
 * have a dose of their own for heavy children only: that makes no table.
 */
function withDosesForChildren(table: PALSMetadata, {bands, calculations}: PALSMetadata): PALSMetadata {
  if (hasDose(table) || (table.bands.length > 0 && table.bands.every(hasDose))) return table;
  Logger.logWarning("The hospital's dose table has no doses for children");
  const others = table.calculations.filter((each) => !isForChildren(each));
  return {...table, bands, calculations: [...calculations.filter(isForChildren), ...others]};
}

/** What the hospital has after it has sent a table. Nothing if that can't be used. */
export function nextDoseTable(last: Given, sent: Given): Given {
  const table = readDoseTable(sent);
  if (!table) return table === null ? sent : undefined;
  return withDosesForChildren(table, readDoseTable(last) ?? table);
}

/** What the table in force was read from, and whether children get its doses. */
let source: Given;
let hasOwnDoses = false;

/**
 * Puts a table in force. Without one, or with one that can't be used, the built-in table holds, and where it has no
 * doses for children, the built-in ones. Returns whether children get the doses of the given table.
 */
export function setPALSJSON(given?: Given): boolean {
  if (given === source) return hasOwnDoses;
  source = given;
  const own = readDoseTable(given);
  const master = own ? withDosesForChildren(own, pals_json_bands_master) : pals_json_bands_master;
  hasOwnDoses = master === own;
  // eslint-disable-next-line no-console -- for developers; the log is for what went wrong
  if (master !== pals_json_map.master) console.debug(own ? 'using custom bands' : 'using default bands');
  pals_json_map.master = master;
  pals_calc_map.calculations = calculationsByName(master.calculations);
  logged.clear();
  return hasOwnDoses;
}

/**
 * Whether the built-in doses are used in place of the hospital's. `ofHospital` is what it sent last, or null if the
 * phone has nothing.
 */
export const hasStandardDoses = (ofHospital: Given): boolean =>
  !hasOwnDoses && (ofHospital === null || hasTable(ofHospital));

/** The band of the length tape; one without sizes and range when no band holds the weight. */
export const determinePatientTapeColor = (weight: Weight): TapeBand => bandOf(pals_json_map.master, weight);

export function calcDosage(calcName: string | number, weight: Weight): PALSDoseResult {
  return doseOf(pals_json_map.master, pals_calc_map.calculations, calcName, weight, () => {
    const name = String(calcName);
    if (logged.has(name)) return;
    logged.add(name);
    Logger.logWarning(`No figures for the dose calculation "${name}"`);
  });
}
