/*
 * Reads the finished files from the assets folder and measures their samples: the metronomes for
 * length, loudness and even beats, the prompts for length, loudness and an early start. The
 * metronome files must also equal, byte for byte, what metronome and wav make now, so after a
 * change to either the sounds must be made again.
 */
import {readdirSync, readFileSync} from 'node:fs';
import path from 'node:path';

import {metronome} from './metronome';
import {peakOf, RATE, samplesOf, wav} from './wav';

const FOLDER = path.join(__dirname, '../../src/assets/sounds');
const read = (name: string) => samplesOf(readFileSync(path.join(FOLDER, `${name}.wav`)));

/** Finds sounds that follow a tenth of a second of silence. Gives their times in seconds. */
function onsets(samples: Float64Array): number[] {
  const found: number[] = [];
  // Minus infinity lets the first loud sample count as an onset, even at place 0.
  let heard = -Infinity;
  samples.forEach((value, place) => {
    if (Math.abs(value) < 0.1) return;
    if (place - heard > RATE / 10) found.push(place / RATE);
    heard = place;
  });
  return found;
}

test.each([
  [100, 10],
  [110, 11],
  [120, 12],
])('the metronome of %i beats a minute lasts 6 s and goes on without a stumble', (tempo, beats) => {
  const once = read(`Metronome_${tempo}bpm`);
  expect(once).toHaveLength(6 * RATE);
  expect(peakOf(once)).toBeCloseTo(0.5, 2);

  // Three copies in a row also test the two seams. At 110 beats a minute, 33 onsets must lie 60 /
  // 110 = 0.545 s apart.
  const times = onsets(Float64Array.from([...once, ...once, ...once]));
  expect(times).toHaveLength(3 * beats);
  const stumbles = times.slice(1).map((time, place) => Math.abs(time - times[place]! - 60 / tempo));
  // At 110, a beat takes 132300 / 11 = 12027.27 samples, so metronome rounds each start. The limit
  // is about two samples and leaves room for that.
  expect(Math.max(...stumbles)).toBeLessThan(0.0001);
  // there is no click where the end meets the start
  expect(peakOf(Float64Array.from([once[0]!, ...once.slice(-RATE / 10)]))).toBe(0);
  expect(wav(metronome(tempo)).equals(readFileSync(path.join(FOLDER, `Metronome_${tempo}bpm.wav`)))).toBe(
    true,
  );
});

const prompts = readdirSync(FOLDER)
  .map((file) => path.parse(file).name)
  .filter((name) => !name.startsWith('Metronome'));

test.each(prompts)('the prompt %s is short and loud, and begins at once', (name) => {
  const samples = read(name);
  expect(samples.length / RATE).toBeLessThan(4);
  expect(onsets(samples)[0]).toBeLessThan(0.15);
  // The last "norm" in make.ts sets the peak to -1 dB, which is 10^(-1/20) = 0.891.
  expect(peakOf(samples)).toBeCloseTo(0.89, 2);
  const loudness = Math.sqrt(samples.reduce((sum, value) => sum + value * value, 0) / samples.length);
  expect(loudness).toBeGreaterThan(0.2);
});
