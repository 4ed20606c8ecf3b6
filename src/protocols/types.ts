/** Dose tables as hospitals' servers send them. Every field of a calculation is a text, numbers included. */

export interface PALSCalculation {
  /** A question's id, one with its route ("202_ivio"), or a name of its own ("301_adult"). */
  calc_name: string;
  /** Formulas joined by "||"; %KG% stands for the weight. */
  calc?: string;
  /** Texts joined by "||"; %C1% stands for the result of the first formula. */
  display?: string;
  more_info?: string;
  /** Decimal places of each formula, joined by ",". */
  round_to?: string;
  /** Joined by "||"; empty or "-1" is no limit. */
  max_calc_value?: string;
  /** Joined by ","; empty or "-1" is no limit. */
  min_calc_value?: string;
  /** Rising values joined by ",": every result is raised to the next of them. */
  round_up_to?: string;
  concentration?: string;
  dosage?: string;
  [field: string]: unknown;
}

/** What a child's weight says about colour and airway sizes. */
export interface TapeBand {
  band_color: string;
  color_name: string;
  weight_range: string;
  weight_min: number | '';
  weight_max: number | '';
  /** Sizes; -1 is none. */
  ett_uncuffed?: number;
  ett_cuffed?: number;
  lma?: number;
  igel?: number;
  /** Replace fields of the table's own calculations for weights in this band. */
  calculations?: readonly PALSCalculation[];
  [field: string]: unknown;
}

export interface PALSBand extends TapeBand {
  weight_min: number;
  weight_max: number;
}

export interface PALSMetadata {
  /** The first that matches a weight counts. */
  bands: readonly PALSBand[];
  calculations: readonly PALSCalculation[];
  /** Never on a table that doses: see `HospitalTable`. */
  forQuickCommentsOnly?: never;
}

/**
 * A hospital's table in the app. It serves for the hospital's quick comments alone: most of them end at
 * 7.99 kg, so no child may ever be dosed by one.
 */
export interface HospitalTable {
  forQuickCommentsOnly: true;
  bands: readonly PALSBand[];
  calculations: readonly PALSCalculation[];
}

export interface PALSDoseResult {
  /** The dose per kilogram, "0.01mg/kg". */
  dosage: string;
  concentration: string;
  /** A list where the calculation shows several texts: the energies of a shock. */
  calcResult: string | readonly string[];
  moreInfo: string;
}

/** The weight in kilograms, as a number or as the text that was entered. */
export type Weight = number | string | null | undefined;
