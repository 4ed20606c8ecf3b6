/**
 * Marks where a clinical text may wrap: "Epinephrine/Vasopressin" after the slash but never within a drug, and "Lactate
 * level >= 2" never between the sign and its number.
 */
export const wrapping = (text = ''): string =>
  text.replace(/(\w{8})\/(?=\w{8})/g, '$1/\u200b').replace(/([<>]=?) (?=\d)/g, '$1\u00a0');
