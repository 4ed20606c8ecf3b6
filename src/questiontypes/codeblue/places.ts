import {Metrics} from '@/ui/theme';

const {isWide, windowHeight} = Metrics;

export const isLow = windowHeight < 641;

/** Rhythms and energies. */
export const rowHeight = isLow ? 56 : 68;

/** "Done", under the energies. */
export const doneHeight = isLow ? 48 : rowHeight;

export const phaseButtonSize = isLow ? 176 : 224;

/** On a low phone, and on each that is held sideways. */
export const lowRing = 160;

/**
 * The button that starts a cycle, and the ring of its time: read from across the bed, so as large as there is room
 * beside a child's drugs and the device.
 */
export const compressionRing = isLow ? lowRing : isWide ? 300 : windowHeight < 800 ? 200 : 216;

/** A drug of a child: as high locked, awaited or due as with its dose. */
export const childDoseHeight = windowHeight < 700 ? 92 : 112;
