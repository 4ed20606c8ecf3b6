/** The parts of all drawings: points of the app's layout, the theme's colours, and round lines in one style. */

/** A drawing in layout points. `scale` is the number of pixels for each point. */
export interface Picture {
  width: number;
  height: number;
  body: string;
  scale: number;
  /** App stores reject an icon with any transparency. */
  opaque?: boolean;
}

export const ink = {
  navy: '#1F4357',
  deep: '#16323F',
  blue: '#308AD2',
  sky: '#8FD3F5',
  white: '#FFFFFF',
  grey: '#6F858F',
  paleGrey: '#C3C4C5',
  green: '#2DB672',
  orange: '#F48C3C',
  red: '#C80B2D',
  yellow: '#EFBC12',
  trace: '#00FFB8',
};

export function picture(width: number, height: number, body: string, scale = 3): Picture {
  return {width, height, body, scale};
}

export function svg({width, height, body, scale}: Picture): string {
  const size = `width="${width * scale}" height="${height * scale}"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 ${width} ${height}">${body}</svg>`;
}

/** A line with round ends and corners. */
export function line(path: string, colour: string, width: number, extra = ''): string {
  const look = `fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"`;
  return `<path d="${path}" ${look} ${extra}/>`;
}

export const shape = (path: string, colour: string, extra = '') =>
  `<path d="${path}" fill="${colour}" ${extra}/>`;

export const disc = (x: number, y: number, r: number, colour: string, extra = '') =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${colour}" ${extra}/>`;

export const ring = (x: number, y: number, r: number, colour: string, width: number, extra = '') =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="none" stroke="${colour}" stroke-width="${width}" ${extra}/>`;

export const box = (x: number, y: number, w: number, h: number, r: number, colour: string, extra = '') =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${colour}" ${extra}/>`;

export const at = (x: number, y: number, scale: number, body: string) =>
  `<g transform="translate(${x} ${y}) scale(${scale})">${body}</g>`;

/** A heart in a square of 100. */
export const HEART = 'M50 88C30 73 10 56 10 34A20 20 0 0 1 50 27A20 20 0 0 1 90 34C90 56 70 73 50 88Z';
