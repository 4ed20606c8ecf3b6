import {Questions} from '@/scenariomodel/keys';
import {Metrics, Space} from '@/ui/theme';

const {pageHeight, windowHeight} = Metrics;

export const isLow = windowHeight < 641;

/** For rows of rhythms and energies. */
export const rowHeight = isLow ? 56 : 68;

/** For "Done" below the energies. */
export const doneHeight = pageHeight < 700 ? 48 : rowHeight;

const lowPhaseButton = 176;
export const phaseButtonSize = isLow ? lowPhaseButton : 224;

/** The height of all bars of a code held sideways, with the edges of the page. */
const LOW_BARS = 173;
export const sidewaysPhaseButton = (windowHeight: number): number =>
  Math.min(lowPhaseButton, windowHeight - LOW_BARS);

/** The space below the shock button. "Done" was there before, so a double tap on "Done" can't give a shock. */
export const phaseRoom = doneHeight + Space.m;

/** For a low phone, and for any phone held sideways. */
export const lowRing = isLow ? 140 : 160;

/** The height of all bars on the compressions screen, with the button below the drugs. */
const BARS = 288;
const ADULT_DRUGS = 128;
const CHARGE = Space.s + Metrics.touchTarget;

/**
 * The size of the button that starts a cycle, and of the ring with its time. They are read from across the bed. So they
 * are as large as two drugs and the charge allow.
 */
export const compressionRing = Math.max(lowRing, Math.min(216, pageHeight - BARS - ADULT_DRUGS - CHARGE));

export const roomUnderRing = pageHeight - BARS - compressionRing;

export const isDoseLow = roomUnderRing < 2 * 112 + Space.s;

/**
 * The height of a child's drug. It is the same whether the drug is locked, running or due. Only epinephrine has a
 * choice of routes.
 */
export const childDoseHeight = (drug: number): number =>
  isDoseLow ? (drug === Questions.EPINEPHRINE ? 104 : 90) : 112;
const CHILD_DRUGS = childDoseHeight(Questions.EPINEPHRINE) + Space.s + childDoseHeight(Questions.AMIODARONE);

/** Whether a child's drugs leave no room for the charge below them. */
export const isCrowded = roomUnderRing < CHILD_DRUGS + CHARGE;

/** The height of drugs and charge, from the first rhythm on. */
export const drugsRoom = {
  adult: ADULT_DRUGS + CHARGE,
  child: isCrowded ? CHILD_DRUGS : CHILD_DRUGS + CHARGE,
};

/** Whether both drugs and the choice of the device don't fit together. The device has no button below it. */
const isFull = (drugs: number) => roomUnderRing < drugs + 120;
export const isFullWithDevice = {adult: isFull(ADULT_DRUGS), child: isFull(CHILD_DRUGS)};
