import {Metrics, Space, Type} from '@/ui/theme';

const {isWide, windowHeight} = Metrics;

export const isLow = windowHeight < 641;

/** Rhythms and energies. */
export const rowHeight = isLow ? 56 : 68;

const titleHeight = Type.title.lineHeight + Space.m;

/**
 * Rhythm, "Return to Compressions", energy and shock follow each other on one place of the screen, and a thumb may
 * press twice. So each stands on the other side of this line than the one before: the rhythms that need a shock
 * above, "Return to Compressions" below; "Done" below, "Clear and Deliver Shock" above.
 */
export const divide = titleHeight + 3 * (rowHeight + Space.s);

export const phaseButtonSize = isLow ? 176 : 224;

/**
 * The button that starts a cycle, and the ring of its time: read from across the bed, so as large as there is room
 * beside a child's drugs and the device.
 */
export const compressionRing = isLow ? 160 : isWide ? 300 : windowHeight < 800 ? 200 : 216;

/** A drug of a child: as high locked, awaited or due as with its dose. */
export const childDoseHeight = windowHeight < 700 ? 92 : 112;
