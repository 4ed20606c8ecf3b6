/** Small pictures for headers, lists, check boxes and the tiles of the care types. */
import {at, disc, HEART, ink, line, picture, ring, shape, type Picture} from './svg';

const BELL = 'M5 19.5C7 17.5 7.2 15.5 7.2 12A5.8 5.8 0 0 1 18.8 12C18.8 15.5 19 17.5 21 19.5Z';
/**
 * With 'none' as the fill the white outline remains, which makes the picture for no notifications.
 * The last two lines are the knob above and the clapper below.
 */
const bell = (fill: string) =>
  shape(BELL, fill) +
  line(BELL, ink.white, 2) +
  line('M13 3.6V5.4', ink.white, 2.4) +
  line('M10.8 22.6A2.6 2.6 0 0 0 15.2 22.6', ink.white, 2);

const TICK = 'M8 15.4L13 20.2L22 10.4';
/** Screens may recolour these pictures. So the inside of the ring and the tick in the full disc are transparent. */
const checkRing = (colour: string, tick = '') => picture(30, 30, ring(15, 15, 13, colour, 2) + tick);
/**
 * In a mask white shows and black hides, so the black tick cuts a hole into the navy disc. The
 * mask's disc has the same centre and radius as the navy one, so nothing else is lost.
 */
const fullDisc =
  `<mask id="t">${disc(15, 15, 14, ink.white)}${line(TICK, '#000', 3)}</mask>` +
  disc(15, 15, 14, ink.navy, 'mask="url(#t)"');

/**
 * A closed outline, so it can be filled as well as stroked: the checked folder uses both, the
 * unchecked one just the stroke.
 */
const FOLDER =
  'M3 8A2.5 2.5 0 0 1 5.5 5.5H11L14 8.5H22.500A2.500 2.5 0 0 1 25 11V20.500A2.500 2.5 0 0 1 22.5 23H5.500A2.500 2.5 0 0 1 3 20.5Z';

/** A white drawing for a coloured tile, with clear outlines and a light white filling. */
const tinted = (path: string, width = 5) =>
  shape(path, ink.white, 'fill-opacity=".2"') + line(path, ink.white, width);
/**
 * 100 points at the default scale of 3 give a PNG of 300 by 300 pixels.
 */
const tile = (body: string) => picture(100, 100, body);

/**
 * Filled and then stroked in the same white. The stroke of 2 adds 1 point all round and softens
 * the corners.
 */
const BOLT = 'M56 26L36 54H49L44 76L65 47H52Z';

/**
 * The first string runs down the left half from 50 20 to 50 72, the second comes back up the right
 * half as its mirror image around x = 50. Move a point on both sides: 24 25 on the left belongs to
 * 76 25 on the right.
 */
const BRAIN =
  'M50 20C42 10 26 13 24 25C12 27 7 40 14 48C7 58 13 71 26 71C31 80 44 80 50 72' +
  'C56 80 69 80 74 71C87 71 93 58 86 48C93 40 88 27 76 25C74 13 58 10 50 20Z';
/**
 * Open lines, so they are stroked and not filled. Each begins on a point where two curves of BRAIN
 * meet; if such a point moves there, it must move here too.
 */
const FOLDS =
  'M50 20V72M24 25C25 31 29 34 34 34M14 48C20 44 28 45 32 50M26 71C26 64 31 60 38 61' +
  'M76 25C75 28 73 30 71 31M74 71C74 68 73 66 71 65';
const NO_BLOOD = 'M62 40C68 34 79 38 78 47C77 56 68 60 62 55C58 51 58 44 62 40Z';

const DROP = 'M50 8C62 26 80 42 80 62A30 30 0 0 1 20 62C20 42 38 26 50 8Z';
/**
 * Eight rays, 45 degrees apart, around the disc at 50 61. They run from 11 to 18 points off the
 * centre, so the first is M61 61L68 61. With a width of 4 their round ends reach in to 9 and so
 * join the disc of radius 10.
 */
const spikes = Array.from({length: 8}, (_, i) => {
  const [x, y] = [Math.cos((i * Math.PI) / 4), Math.sin((i * Math.PI) / 4)];
  return `M${50 + 11 * x} ${61 + 11 * y}L${50 + 18 * x} ${61 + 18 * y}`;
}).join('');

/**
 * The keys are paths below the assets folder. draw.ts creates just `images` and `icons` there, so
 * a key in another new folder could not be written.
 */
export const symbols: Record<string, Picture> = {
  'images/notification.png': picture(26, 26, bell(ink.white)),
  'images/no-notification.png': picture(26, 26, bell('none')),
  'images/chevronLeft.png': picture(20, 20, line('M13 3L6 10L13 17', ink.white, 2.6)),
  'images/chevron-right.png': picture(20, 20, line('M7 3L14 10L7 17', ink.grey, 2.6)),
  'images/home_btn-2x.png': picture(
    28,
    28,
    line(
      'M3.500 13.5L14 4L24.500 13.5M6.500 11.5V23.500H21.500V11.500M11.500 23V16.500H16.500V23',
      ink.white,
      2.2,
    ),
  ),

  'images/cb-circle-check-clear-high.png': checkRing(ink.blue, line(TICK, ink.blue, 3)),
  'images/cb-circle-check-dark-blue-high.png': picture(30, 30, fullDisc),
  'images/cb-circle-solid-clear-high.png': checkRing(ink.grey),

  'images/folder-check.png': picture(
    28,
    28,
    shape(FOLDER, ink.green) + line(FOLDER, ink.green, 2) + line('M9.500 15.5L13 19L19 12.5', ink.white, 2.4),
  ),
  'images/folder-uncheck.png': picture(28, 28, line(FOLDER, ink.grey, 2)),

  'images/faceid.png': picture(
    40,
    40,
    line(
      'M4 12V8A4 4 0 0 1 8 4H12M28 4H32A4 4 0 0 1 36 8V12M36 28V32A4 4 0 0 1 32 36H28M12 36H8A4 4 0 0 1 4 32V28',
      ink.blue,
      2.6,
    ) +
      line('M20 9C26 9 29 13 29 19C29 26 25 31 20 31C15 31 11 26 11 19C11 13 14 9 20 9Z', ink.blue, 2.4) +
      disc(16.5, 18, 1.5, ink.blue) +
      disc(23.5, 18, 1.5, ink.blue) +
      line('M16.500 24.5Q20 27 23.5 24.5', ink.blue, 2.2),
  ),

  'images/icon-code-blue.png': tile(tinted(HEART) + shape(BOLT, ink.white) + line(BOLT, ink.white, 2)),
  'images/icon-heartattack.png': tile(
    tinted(HEART) + line('M20 52H32L36 57L41 30L45 38C52 32 57 36 60 52H80', ink.white, 4),
  ),
  'images/icon-stroke.png': tile(
    at(0, 4, 1, tinted(BRAIN) + line(FOLDS, ink.white, 4) + shape(NO_BLOOD, ink.white)),
  ),
  'images/icon-sepsis.png': tile(tinted(DROP) + disc(50, 61, 10, ink.white) + line(spikes, ink.white, 4)),
  'images/roscHeartbeat.png': tile(tinted(HEART) + line('M2 50H30L38 34L48 66L57 42L61 50H98', ink.white, 5)),
};
