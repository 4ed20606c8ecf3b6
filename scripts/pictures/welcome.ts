/** The five pictures that tell a new user what the app is for. Each has the background colour of its card. */
import {at, box, disc, HEART, ink, line, picture, ring, shape, type Picture} from './svg';

/**
 * The pale circle comes first, so the body lies on top of it. It leaves 8 points free above and
 * below: 120 - 112. Outside it the picture stays transparent.
 */
const card = (body: string) => picture(300, 240, disc(150, 120, 112, ink.white, 'fill-opacity=".22"') + body);

/**
 * The tick is drawn for a radius of 10 and scaled with the disc, its thickness too: a radius of 14
 * gives 2.6 * 1.4 = 3.64.
 */
const tickDisc = (x: number, y: number, r: number, colour = ink.green) =>
  disc(x, y, r, colour) + at(x, y, r / 10, line('M-4.5 .3L-1.3 3.5L4.700 -3.3', ink.white, 2.6));

/**
 * The round ends add 3 points on each side, so a bar from 48 with a width of 38 covers 45 to 89.
 */
const bar = (x: number, y: number, width: number, colour = '#C9DCE6') =>
  line(`M${x} ${y}h${width}`, colour, 6);

/** A phone with a screen of 96 by 176. */
const phone = (x: number, y: number, screen: string) =>
  at(x, y, 1, box(0, 0, 108, 196, 18, ink.navy) + box(6, 6, 96, 184, 13, ink.white) + screen);

/**
 * Drawn around x = 0, unlike the bell in symbols.ts, so that moving it by 54 puts it in the middle
 * of the phone's width of 108.
 */
const BELL = 'M-22 16C-16 9 -16 2 -16 -6A16 16 0 0 1 16 -6C16 2 16 9 22 16Z';

/** Steps on a phone, and the heart that they are for. */
const guidance = card(
  phone(
    68,
    22,
    [34, 66].map((y) => tickDisc(27, y, 10) + bar(48, y, 38)).join('') +
      box(12, 82, 84, 32, 8, '#E3F2FB') +
      disc(27, 98, 10, ink.orange) +
      bar(48, 98, 34, ink.navy) +
      [130, 162].map((y) => ring(27, y, 8.5, '#C9DCE6', 3) + bar(48, y, 30)).join(''),
  ) +
    at(
      150,
      100,
      1.08,
      line(HEART, ink.white, 12) +
        shape(HEART, ink.red) +
        line('M14 48H34L41 32L51 64L59 42L63 48H86', ink.white, 5),
    ),
);

/** Three team members around one patient. */
const person = (x: number, y: number, scrubs: string, skin: string, hair: string, behind = '') =>
  at(
    x,
    y,
    1,
    `<clipPath id="p${x}"><circle r="38"/></clipPath>` +
      disc(0, 0, 42, ink.white) +
      disc(0, 0, 38, '#E3F2FB') +
      `<g clip-path="url(#p${x})">` +
      behind +
      shape('M-30 46C-30 20 -16 13 0 13S30 20 30 46Z', scrubs) +
      shape('M-9 12L0 24L9 12Z', skin) +
      box(-6, 2, 12, 14, 5, skin) +
      disc(0, -7, 14, skin) +
      shape(
        'M-15 -6C-17 -22 -8 -25 0 -25S17 -22 15 -6C11 -10 10 -14 8 -16C2 -12 -8 -12 -11 -14C-12 -11 -13 -9 -15 -6Z',
        hair,
      ) +
      '</g>',
  );
/**
 * The lines go first, so that the discs of the people and the white disc in the middle cover their
 * ends. The heart is 34 points wide at this scale, and starting at 133 it is centred on 150. The
 * third person's long hair is passed as `behind`, to lie under the shoulders and the face.
 */
const team = card(
  line('M150 126L150 52M150 126L74 176M150 126L226 176', ink.white, 5) +
    person(150, 52, ink.blue, '#F2C9A5', '#4A3428') +
    person(74, 172, ink.green, '#8D5B3E', '#2A1E1A') +
    person(226, 172, ink.navy, '#E5B48C', '#7A4A2B', box(-18, -24, 36, 42, 16, '#7A4A2B')) +
    disc(150, 130, 25, ink.white) +
    at(133, 114, 0.34, shape(HEART, ink.red)),
);

/** A stopwatch, above a line with what was done and what comes next. */
const timers = card(
  line('M150 18V32M138 16H162', ink.navy, 8) +
    line('M200 46L208 38', ink.navy, 8) +
    disc(150, 100, 68, ink.navy) +
    disc(150, 100, 58, ink.white) +
    ring(150, 100, 46, '#E1E8EC', 11) +
    line('M150 54A46 46 0 1 1 110.2 123', ink.orange, 11) +
    line('M150 100V74M150 100L166 110', ink.navy, 6) +
    disc(150, 100, 6, ink.navy) +
    line('M40 206H260', ink.white, 6) +
    tickDisc(62, 206, 14) +
    tickDisc(121, 206, 14) +
    disc(180, 206, 17, ink.white) +
    disc(180, 206, 12, ink.orange) +
    disc(238, 206, 13, ink.white) +
    ring(238, 206, 9, ink.paleGrey, 3),
);

/**
 * The bars are measured from the right edge: the upper one stops 16 points before it and the lower
 * one 32, without their round ends. For a width of 150 they are 94 and 78 long. A width of 72 or
 * less would leave no lower bar to the right of the dot.
 */
const bubble = (x: number, y: number, width: number, dot: string) =>
  box(x, y, width, 40, 12, ink.white) +
  disc(x + 20, y + 20, 10, dot) +
  bar(x + 40, y + 14, width - 56, ink.navy) +
  bar(x + 40, y + 27, width - 72);

/** A ringing phone with its messages. */
const alerts = card(
  phone(
    96,
    22,
    at(
      54,
      66,
      1,
      shape(BELL, ink.yellow) +
        line(BELL, ink.yellow, 5) +
        disc(0, -24, 5, ink.yellow) +
        shape('M-8 23A8 8 0 0 0 8 23Z', ink.yellow) +
        line('M-32 -16C-35 -9 -35 -2 -32 5M32 -16C35 -9 35 -2 32 5', ink.navy, 4) +
        disc(17, -20, 10, ink.red) +
        line('M15.500 -23L18 -25V-15.5', ink.white, 2.6),
    ),
  ) +
    bubble(36, 122, 150, ink.blue) +
    bubble(112, 172, 156, ink.orange),
);

/** Each step with its time, ready to be handed on. */
const clock = (x: number, y: number, colour: string) =>
  disc(x, y, 10, colour) + line(`M${x} ${y - 5}V${y}L${x + 4} ${y + 2}`, ink.white, 2.4);
/**
 * Painted from back to front: the tilted sheet, the page with its folded corner, the rows, and the
 * disc with the arrow over the page's lower corner. The rows are 32 apart, at 82, 114, 146 and
 * 178, and the vertical line spans just these, so another row needs a longer line. It also needs
 * its own entry in the list of widths, or the bar's path would contain `undefined`.
 */
const documents = card(
  at(0, 0, 1, box(66, 34, 132, 170, 12, ink.white, 'fill-opacity=".55" transform="rotate(-8 130 210)"')) +
    shape(
      'M88 24H176L212 60V198A12 12 0 0 1 200 210H88A12 12 0 0 1 76 198V36A12 12 0 0 1 88 24Z',
      ink.white,
    ) +
    shape('M176 24L212 60H184A8 8 0 0 1 176 52Z', '#8F74DC') +
    bar(94, 50, 54, ink.navy) +
    line('M102 82V178', '#D9D2F3', 3) +
    [ink.orange, ink.blue, ink.green, ink.red]
      .map((colour, i) => clock(102, 82 + i * 32, colour) + bar(124, 82 + i * 32, [66, 48, 60, 30][i]!))
      .join('') +
    disc(216, 184, 30, ink.navy) +
    line('M216 198V172M205 181L216 170L227 181', ink.white, 5),
);

/**
 * At the default scale each card becomes 900 by 720 pixels. None sets `opaque`, so draw.ts keeps
 * the alpha channel and whatever lies behind the picture shows through around the circle.
 */
export const welcome: Record<string, Picture> = {
  'images/Welcome1.png': guidance,
  'images/Welcome2.png': team,
  'images/Welcome3.png': timers,
  'images/Welcome4.png': alerts,
  'images/Welcome5.png': documents,
};
