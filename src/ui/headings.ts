/**
 * What a screen reader jumps to: `<Text {...asTitle}>` names the screen or what lies over it, `asGroupTitle` a part of
 * it. Phones know no levels, browsers take a heading without one for a part.
 */
export const asTitle = {role: 'heading', 'aria-level': 1} as const;
export const asGroupTitle = {role: 'heading', 'aria-level': 2} as const;
