/** The animations that show that work goes on. */
import {at, disc, HEART, ink, line, picture, ring, shape, type Picture} from './svg';

interface Animation {
  frames: Picture[];
  /** How long each frame stays. */
  hundredths: number;
}

const turns = (count: number, draw: (part: number) => Picture) =>
  Array.from({length: count}, (_, i) => draw(i / count));

/** An arc that runs around its ring, on a disc in the background's colour. */
function spinner(arc: string, track: string, ground: string): Animation {
  const frames = turns(24, (part) =>
    picture(
      50,
      50,
      disc(25, 25, 25, ground) +
        ring(25, 25, 19, track, 5) +
        line('M25 6A19 19 0 0 1 44 25', arc, 5, `transform="rotate(${part * 360} 25 25)"`),
      2,
    ),
  );
  return {frames, hundredths: 4};
}

/** A heart that fills with colour from the bottom, then empties. */
function fillingHeart(): Animation {
  const frames = turns(30, (part) => {
    const full = (1 - Math.cos(part * 2 * Math.PI)) / 2;
    const top = 92 - full * 82;
    const wave = 4 * Math.sin(part * 6 * Math.PI);
    const water = `M0 ${top}Q25 ${top - wave} 50 ${top}T100 ${top}V100H0Z`;
    return picture(
      50,
      50,
      at(
        0,
        0,
        0.5,
        `<clipPath id="h"><path d="${HEART}"/></clipPath>` +
          // the grey of the pages, for soft edges
          line(HEART, '#EDEDED', 11) +
          shape(HEART, ink.white) +
          `<g clip-path="url(#h)">${shape(water, ink.red)}</g>` +
          line(HEART, ink.red, 6),
      ),
      2,
    );
  });
  return {frames, hundredths: 6};
}

export const loaders: Record<string, Animation> = {
  'images/spinLoaderBlue.gif': spinner(ink.blue, '#D6E8F6', ink.white),
  'images/spinLoaderWhite.gif': spinner(ink.white, '#54707F', ink.navy),
  'images/loadingColorFill.gif': fillingHeart(),
};
