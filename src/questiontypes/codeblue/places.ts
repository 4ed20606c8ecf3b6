import {Questions} from '@/scenariomodel/keys';
import {Metrics, Space} from '@/ui/theme';

const {pageHeight, windowHeight} = Metrics;

export const isLow = windowHeight < 641;

/** Rhythms and energies. */
export const rowHeight = isLow ? 56 : 68;

/** "Done", under the energies. */
export const doneHeight = pageHeight < 700 ? 48 : rowHeight;

/** On a low phone, and on each that is held sideways. */
export const lowPhaseButton = 176;
export const phaseButtonSize = isLow ? lowPhaseButton : 224;

/** Under the button of the shock, so that a tap that was meant for "Done" delivers none. */
export const phaseRoom = doneHeight + Space.m;

/** On a low phone, and on each that is held sideways. */
export const lowRing = isLow ? 140 : 160;

/** All bars of the compressions screen, and the button under its drugs. */
const BARS = 288;
const ADULT_DRUGS = 128;
const CHARGE = Space.s + Metrics.touchTarget;

/**
 * The button that starts a cycle, and the ring of its time: read from across the bed, so as large as there is room
 * over two drugs and the charge.
 */
export const compressionRing = Math.max(lowRing, Math.min(216, pageHeight - BARS - ADULT_DRUGS - CHARGE));

export const roomUnderRing = pageHeight - BARS - compressionRing;

export const isDoseLow = roomUnderRing < 2 * 112 + Space.s;

/** A drug of a child: as high locked, awaited or due as with its dose. Only epinephrine has a choice of routes. */
export const childDoseHeight = (drug: number): number =>
  isDoseLow ? (drug === Questions.EPINEPHRINE ? 104 : 90) : 112;
const CHILD_DRUGS = childDoseHeight(Questions.EPINEPHRINE) + Space.s + childDoseHeight(Questions.AMIODARONE);

/** Whether a child's drugs leave no room for the charge under them. */
export const isCrowded = roomUnderRing < CHILD_DRUGS + CHARGE;

/** What drugs and charge take, from the first rhythm on. */
export const drugsRoom = {
  adult: ADULT_DRUGS + CHARGE,
  child: isCrowded ? CHILD_DRUGS : CHILD_DRUGS + CHARGE,
};

/** Whether there is no room for both drugs and the choice of the device, which has no button under it. */
const isFull = (drugs: number) => roomUnderRing < drugs + 120;
export const isFullWithDevice = {adult: isFull(ADULT_DRUGS), child: isFull(CHILD_DRUGS)};
