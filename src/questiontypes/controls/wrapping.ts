/**
 * Where a clinical text may go on in a second line: "Epinephrine/Vasopressin" behind the slash, not in the middle of a
 * drug, and "Lactate level >= 2" never between the sign and its number.
 */
export const wrapping = (text = ''): string =>
  text.replace(/(\w{8})\/(?=\w{8})/g, '$1/\u200b').replace(/([<>]=?) (?=\d)/g, '$1\u00a0');
