/** Letters that are no others with an accent. */
const PLAIN: Readonly<Record<string, string>> = {
  ...{ø: 'o', ł: 'l', đ: 'd', ð: 'd', ı: 'i', ħ: 'h', ŧ: 't'},
  ...{æ: 'ae', œ: 'oe', ß: 'ss', þ: 'th'},
};

/** A name as people type it when they look for somebody: "nunez" finds "Núñez", and "O’B" finds "O'Brien". */
export const searchText = (text: string | null | undefined): string =>
  (text ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[‘’]/g, "'")
    .toLowerCase()
    .replace(/[^ -~]/g, (letter) => PLAIN[letter] ?? letter);
