/** Writes sounds as uncompressed files. Every phone and browser plays them at once, and repeats them without a gap. */
export const RATE = 22_050;

const HEADER = 44;

/** One channel with values from -1 to 1. */
export function wav(samples: Float64Array): Buffer {
  const file = Buffer.alloc(HEADER + 2 * samples.length);
  file.write('RIFF', 0);
  file.writeUInt32LE(file.length - 8, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20); // not compressed
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(RATE, 24);
  file.writeUInt32LE(2 * RATE, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(2 * samples.length, 40);
  samples.forEach((value, place) => file.writeInt16LE(Math.round(value * 32_767), HEADER + 2 * place));
  return file;
}

export function samplesOf(file: Buffer): Float64Array {
  const format = [
    file.toString('latin1', 0, 4),
    file.readUInt16LE(20),
    file.readUInt16LE(22),
    file.readUInt32LE(24),
  ];
  if (format.join() !== `RIFF,1,1,${RATE}` || file.toString('latin1', 36, 40) !== 'data')
    throw new Error(`Not a plain sound with one channel: ${format.join()}`);
  return Float64Array.from(
    {length: file.readUInt32LE(40) / 2},
    (_, place) => file.readInt16LE(HEADER + 2 * place) / 32_767,
  );
}

export const peakOf = (samples: Float64Array): number =>
  samples.reduce((highest, value) => Math.max(highest, Math.abs(value)), 0);
