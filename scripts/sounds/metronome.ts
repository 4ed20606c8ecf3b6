/** Makes six seconds of beats that can be repeated without a gap. */
import {peakOf, RATE} from './wav';

const SECONDS = 6;
/** Half as loud as the voice, which must be understood over it. */
const LOUDNESS = 0.5;

/** A knock of a twentieth of a second, in the range that small loudspeakers play best. */
function knock(seconds: number): number {
  const tone = 0.65 * Math.sin(2 * Math.PI * 1800 * seconds) + 0.35 * Math.sin(2 * Math.PI * 2700 * seconds);
  const rise = Math.min(1, seconds / 0.001);
  const fall = Math.exp(-seconds / 0.012) * Math.max(0, 1 - seconds / 0.1);
  return rise * fall * tone;
}

export function metronome(beatsPerMinute: number): Float64Array {
  const samples = new Float64Array(SECONDS * RATE);
  const beats = (beatsPerMinute * SECONDS) / 60;
  for (let beat = 0; beat < beats; beat++) {
    const start = Math.round((beat * samples.length) / beats);
    for (let place = 0; place < RATE / 10; place++) samples[start + place] = knock(place / RATE);
  }
  const peak = peakOf(samples);
  return samples.map((value) => (value * LOUDNESS) / peak);
}
