/**
 * Makes the sounds of a running code: npm run sounds. The voice needs the Debian packages espeak-ng and sox. Flite,
 * festival and espeak-ng were compared in loud noise, and a speech recogniser understood this voice best.
 */
import {execFileSync} from 'node:child_process';
import {mkdirSync, mkdtempSync, rmSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import path from 'node:path';

import {metronome} from './metronome';
import {RATE, wav} from './wav';

const SOUNDS = path.join(__dirname, '../../src/assets/sounds');
const VOICE = ['-v', 'en-us+f2', '-s', '160'];
/** The pronunciation, because the voice guesses it wrong. */
const AMIODARONE = "[[,ami'oUd@r,oUn]]";

const PROMPTS = {
  tenSecondsPulseCheck: 'Ten seconds to pulse check.',
  StopCompressions: 'Stop compressions.',
  PrepAndGiveEpi: 'Prepare and give epinephrine.',
  PrepAndGiveAmio: `Prepare and give ${AMIODARONE}.`,
  GiveEpi: 'Give epinephrine.',
  GiveAmio: `Give ${AMIODARONE}.`,
  PrepEpi: 'Prepare epinephrine.',
  PrepAmio: `Prepare ${AMIODARONE}.`,
};

const TRIM = ['silence', '1', '0.01', '0.5%', 'fade', 't', '0.003'];
/**
 * Removes rumble, makes consonants clearer, and makes the voice as loud as possible. A short pause at the start gives
 * loudspeakers time to wake up.
 */
const CLEARER = [
  ...['highpass', '300', 'equalizer', '2800', '1.2q', '10', 'norm', '-3'],
  ...['compand', '0.003,0.08', '-70,-70,-45,-20,-20,-8,0,-4', '0', '-90', '0.003'],
  ...[...TRIM, 'reverse', ...TRIM, 'reverse'],
  ...['norm', '-1', 'gain', '-l', '8', 'norm', '-1', 'pad', '0.03', '0.02'],
];

mkdirSync(SOUNDS, {recursive: true});
for (const tempo of [100, 110, 120])
  writeFileSync(path.join(SOUNDS, `Metronome_${tempo}bpm.wav`), wav(metronome(tempo)));

const folder = mkdtempSync(path.join(tmpdir(), 'sounds-'));
const spoken = path.join(folder, 'spoken.wav');
for (const [name, text] of Object.entries(PROMPTS)) {
  execFileSync('espeak-ng', [...VOICE, '-w', spoken, text]);
  const finished = ['-r', String(RATE), '-c', '1', '-b', '16', path.join(SOUNDS, `${name}.wav`)];
  execFileSync('sox', ['-D', spoken, ...finished, ...CLEARER], {stdio: ['ignore', 'inherit', 'ignore']});
}
rmSync(folder, {recursive: true});
