/** A name as people type it when they look for somebody: "nunez" finds "Núñez", and "O’B" finds "O'Brien". */
export const searchText = (text: string | null | undefined): string =>
  (text ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[‘’]/g, "'")
    .toLowerCase();
