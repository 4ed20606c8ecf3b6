/** The rhythms of a cardiac arrest as a monitor shows them. Each is calculated from a model of the heart. */
import {box, ink, line, picture, type Picture} from './svg';

const WIDTH = 200;
const HEIGHT = 56;
const SECONDS = 2.8;

/** Gives the height of the line at a time in seconds, for example in millivolts. */
type Signal = (seconds: number) => number;

/** One hump: the time of its peak, its length and its height. */
type Wave = [at: number, length: number, height: number];

const hump = ([at, length, height]: Wave, t: number) => height * Math.exp(-(((t - at) / length) ** 2) / 2);

/** Repeats the same waves with every beat. The first beat is at `start`. */
function beats(perMinute: number, start: number, ...waves: Wave[]): Signal {
  const period = 60 / perMinute;
  const starts = Array.from({length: Math.ceil(SECONDS / period) + 3}, (_, i) => start + (i - 1) * period);
  return (t) => starts.reduce((sum, beat) => sum + waves.reduce((s, wave) => s + hump(wave, t - beat), 0), 0);
}

const NARROW: Wave[] = [
  [-0.035, 0.012, -0.14], // Q
  [0, 0.014, 1], // R
  [0.037, 0.013, -0.26], // S
];

const sinus = beats(90, 0.34, [-0.17, 0.028, 0.16], ...NARROW, [0.24, 0.05, 0.3]);

/** The pressure in an artery, shortly after each beat that moves blood. */
const arterial = beats(90, 0.34, [0.2, 0.06, 1], [0.36, 0.08, 0.45]);

/** Slow and regular, but the heart doesn't pump. */
const pulseless = beats(58, 0.3, ...NARROW, [0.28, 0.06, 0.2]);

/** Broad complexes that all look the same. */
const ventricular = beats(180, 0.13, [0, 0.034, 1.15], [0.1, 0.042, -0.6], [0.2, 0.05, -0.12]);

/** Height and speed keep changing. */
const fibrillation: Signal = (t) => {
  const pace = 2 * Math.PI * (5.1 * t + 0.22 * Math.sin(4.3 * t + 1) + 0.13 * Math.sin(11 * t));
  const height = 0.55 + 0.3 * Math.sin(5.2 * t + 0.4) + 0.18 * Math.sin(12.7 * t + 2);
  return height * Math.sin(pace) + 0.2 * Math.sin(2 * Math.PI * 8.7 * t + 1.3) + 0.1 * Math.sin(3.1 * t);
};

const asystole: Signal = (t) => 0.05 * Math.sin(2.3 * t + 0.5) + 0.022 * Math.sin(9.1 * t);

/** Draws a signal. `base` is the height of zero, and `height` is how far a value of 1 goes up. */
function trace(signal: Signal, base: number, height: number, colour: string, width: number): string {
  const points = [];
  for (let x = 6; x <= WIDTH - 6; x += 0.5) {
    points.push(`${x} ${(base - height * signal((x / WIDTH) * SECONDS)).toFixed(2)}`);
  }
  return line(`M${points.join('L')}`, colour, width);
}

const monitor = (...traces: string[]) =>
  picture(WIDTH, HEIGHT, box(0, 0, WIDTH, HEIGHT, 5, ink.deep) + traces.join(''));

const heart = (signal: Signal, base: number, height: number) => trace(signal, base, height, ink.trace, 2.6);
const pressure = (signal: Signal) => trace(signal, 50, 10, '#FF908D', 2);

export const rhythms: Record<string, Picture> = {
  'images/haspulse.png': monitor(heart(sinus, 31, 25), pressure(arterial)),
  'images/pea-new.png': monitor(
    heart(pulseless, 31, 25),
    pressure(() => 0),
  ),
  'images/vfib-new.png': monitor(heart(fibrillation, 29, 19)),
  'images/vtach-new.png': monitor(heart(ventricular, 35, 25)),
  'images/asystole-new.png': monitor(heart(asystole, 28, 23)),
};
