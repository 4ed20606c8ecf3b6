import {Metrics, Space, Type} from '@/ui/theme';

export const isLow = Metrics.windowHeight < 641;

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
