/** The logo: a letter M that is also a heartbeat, in the ring of a running timer, and the name beside it. */
import {at, box, ink, line, picture, type Picture} from './svg';

/** Draws the logo's mark in a square of 100. */
function mark(ringColour: string, pulseColour: string): string {
  const ring = 'M74 18A40 40 0 1 1 50 10';
  const pulse = 'M23 62H29L39 36L50 59L61 36L71 62H77';
  return line(ring, ringColour, 8) + line(pulse, pulseColour, 8.5);
}

/**
 * The letters, drawn as lines on a base line at 0. Small letters are 52 high, capitals 76. Each has its width, and the
 * space on its left and right.
 */
const LETTERS: Record<string, {path: string; width: number; room: [number, number]}> = {
  M: {path: 'M0 0V-76L31 -30L62 -76V0', width: 62, room: [11, 11]},
  H: {path: 'M0 0V-76M54 0V-76M0 -39H54', width: 54, room: [11, 11]},
  a: {path: 'M51 -26A25.5 26 0 1 1 0 -26A25.5 26 0 1 1 51 -26M51 -52V0', width: 51, room: [8, 11]},
  e: {path: 'M1 -27H51A25.5 26 0 1 0 44 -8', width: 51, room: [8, 7]},
  h: {path: 'M0 0V-76M0 -30A21.5 22 0 0 1 43 -30V0', width: 43, room: [11, 10]},
  l: {path: 'M0 0V-76', width: 0, room: [11, 11]},
  n: {path: 'M0 0V-52M0 -30A21.5 22 0 0 1 43 -30V0', width: 43, room: [11, 10]},
  o: {path: 'M52 -26A26 26 0 1 1 0 -26A26 26 0 1 1 52 -26', width: 52, room: [8, 8]},
  r: {path: 'M0 0V-52M0 -28C0 -44 9 -52 24 -52', width: 24, room: [11, 9]},
  t: {path: 'M11 -69V-15Q11 0 26 0M0 -52H26', width: 26, room: [4, 6]},
  v: {path: 'M0 -52L23 0L46 -52', width: 46, room: [8, 6]},
};

/** Draws a word with small letters of height `size`. The width includes the ends of its lines. */
function word(text: string, size: number, colour: string, weight: number) {
  const scale = size / 52;
  let x = 0;
  let body = '';
  for (const name of text) {
    const letter = LETTERS[name];
    if (!letter) throw new Error(`No drawing for the letter "${name}"`);
    const [left, right] = letter.room;
    if (body) x += left;
    body += `<g transform="translate(${x} 0)">${line(letter.path, colour, weight)}</g>`;
    x += letter.width + right;
  }
  return {width: x * scale, draw: (left: number, base: number) => at(left, base, scale, body)};
}

/** For the dark header bar, 200 by 30. */
function headerLogo(): Picture {
  const morvane = word('Morvane', 10, ink.white, 10);
  const health = word('Health', 10, ink.sky, 8);
  const gap = 7;
  const left = (200 - 28 - 8 - morvane.width - gap - health.width) / 2;
  const text = left + 36;
  return picture(
    200,
    30,
    at(left, 1, 0.28, mark(ink.sky, ink.white)) +
      morvane.draw(text, 21.5) +
      health.draw(text + morvane.width + gap, 21.5),
  );
}

/** For light pages. */
function horizontalLogo(): Picture {
  const morvane = word('Morvane', 22.5, ink.navy, 10);
  const health = word('Health', 17, ink.blue, 8);
  const left = (300 - 80 - 16 - morvane.width) / 2;
  return picture(
    300,
    107,
    at(left, 13.5, 0.8, mark(ink.blue, ink.navy)) + morvane.draw(left + 96, 54) + health.draw(left + 97, 88),
  );
}

/** For the dark page while the app starts. */
function splashLogo(): Picture {
  const morvane = word('Morvane', 21, ink.white, 10);
  const health = word('Health', 21, ink.sky, 8);
  return picture(
    200,
    280,
    at(30, 14, 1.4, mark(ink.sky, ink.white)) +
      morvane.draw((200 - morvane.width) / 2, 212) +
      health.draw((200 - health.width) / 2, 258),
  );
}

export const logos: Record<string, Picture> = {
  'images/headerBarLogo.png': headerLogo(),
  'images/horizontalLogo.png': horizontalLogo(),
  'images/LightBlueAndWhiteLogo.png': splashLogo(),
};

const ground = box(0, 0, 256, 256, 0, ink.navy);

/** Puts the mark in the middle of a square of 256, `size` wide. */
const centred = (size: number, drawing: string) =>
  at((256 - size) / 2, (256 - size) / 2, size / 100, drawing);

const light = mark(ink.sky, ink.white);
const white = mark(ink.white, ink.white);

export const icons: Record<string, Picture> = {
  'icons/icon.png': {...picture(256, 256, ground + centred(190, light), 4), opaque: true},
  // launchers cut off up to a third of an adaptive icon
  'icons/adaptive-icon.png': picture(256, 256, centred(134, light), 4),
  'icons/adaptive-monochrome.png': picture(256, 256, centred(134, white), 4),
  'icons/splash.png': picture(256, 256, centred(160, light), 3),
  // the status bar only uses the outline
  'icons/notification-icon.png': picture(256, 256, centred(240, white), 0.375),
  'icons/favicon.png': picture(256, 256, box(0, 0, 256, 256, 56, ink.navy) + centred(208, light), 0.1875),
};
