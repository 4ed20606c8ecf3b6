/** A window that is left keeps its focus for when it is used again. */
export const isLeftWithApp = (field: unknown): boolean => field === document.activeElement;
