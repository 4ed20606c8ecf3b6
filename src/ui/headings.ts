/**
 * Headings for screen readers. `<Text {...asTitle}>` names the screen or the layer over it, `asGroupTitle` names a part
 * of it. Phones have no heading levels. Browsers treat a heading without a level as one of a part.
 */
export const asTitle = {role: 'heading', 'aria-level': 1} as const;
export const asGroupTitle = {role: 'heading', 'aria-level': 2} as const;
