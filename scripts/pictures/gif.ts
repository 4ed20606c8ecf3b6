/**
 * Writes an endless animation. A GIF pixel is either opaque or transparent, so soft edges must be drawn on the
 * background's colour.
 */

interface Frame {
  width: number;
  height: number;
  /** Red, green, blue and opacity of each pixel. */
  data: Uint8Array;
}

const MAX_COLOURS = 255;

/**
 * Chooses the most common colours. They are as exact as possible while there are few enough of them. Colour 0 is
 * transparent.
 */
function palette(frames: Frame[]): {colours: number[]; indexOf: (r: number, g: number, b: number) => number} {
  for (let step = 4; ; step *= 2) {
    const round = (value: number) => Math.min(255, Math.round(value / step) * step);
    const key = (r: number, g: number, b: number) => (round(r) << 16) | (round(g) << 8) | round(b);
    const found = new Map<number, number>();
    for (const {data} of frames) {
      for (let i = 0; i < data.length; i += 4) {
        const colour = key(data[i]!, data[i + 1]!, data[i + 2]!);
        if (data[i + 3]! >= 128 && !found.has(colour)) found.set(colour, found.size + 1);
      }
    }
    if (found.size <= MAX_COLOURS) {
      return {colours: [0, ...found.keys()], indexOf: (r, g, b) => found.get(key(r, g, b)) ?? 0};
    }
  }
}

/** The compression of the format. Codes grow from 9 to 12 bits, then the table starts again. */
function compress(indexes: Uint8Array): number[] {
  const CLEAR = 256;
  const END = 257;
  const bytes: number[] = [];
  let bits = 0;
  let held = 0;
  let size = 9;
  let next = END + 1;
  let table = new Map<number, number>();

  const put = (code: number) => {
    bits |= code << held;
    held += size;
    while (held >= 8) {
      bytes.push(bits & 255);
      bits >>>= 8;
      held -= 8;
    }
  };

  put(CLEAR);
  let run = indexes[0]!;
  for (const index of indexes.subarray(1)) {
    const longer = (run << 8) | index;
    const known = table.get(longer);
    if (known !== undefined) {
      run = known;
      continue;
    }
    put(run);
    run = index;
    if (next < 4096) {
      if (next === 1 << size) size += 1;
      table.set(longer, next++);
    } else {
      put(CLEAR);
      table = new Map();
      size = 9;
      next = END + 1;
    }
  }
  put(run);
  if (next === 1 << size && size < 12) size += 1;
  put(END);
  if (held) bytes.push(bits & 255);
  return bytes;
}

const word = (value: number) => [value & 255, value >> 8];

export function gif(frames: Frame[], hundredths: number): Uint8Array {
  const {width, height} = frames[0]!;
  const {colours, indexOf} = palette(frames);
  const table = Array.from({length: 256}, (_, i) => colours[i] ?? 0);
  const out: number[] = [
    ...Buffer.from('GIF89a'),
    ...[word(width), word(height), 0xf7, 0, 0].flat(),
    ...table.flatMap((colour) => [colour >> 16, (colour >> 8) & 255, colour & 255]),
    ...[0x21, 0xff, 11, ...Buffer.from('NETSCAPE2.0'), 3, 1, 0, 0, 0],
  ];
  for (const {data} of frames) {
    const indexes = new Uint8Array(width * height).map((_, pixel) => {
      const i = pixel * 4;
      return data[i + 3]! < 128 ? 0 : indexOf(data[i]!, data[i + 1]!, data[i + 2]!);
    });
    // colour 0 is transparent, and each frame is wiped before the next
    out.push(0x21, 0xf9, 4, 0x09, ...word(hundredths), 0, 0);
    out.push(0x2c, 0, 0, 0, 0, ...word(width), ...word(height), 0, 8);
    const bytes = compress(indexes);
    for (let i = 0; i < bytes.length; i += 255) {
      const block = bytes.slice(i, i + 255);
      out.push(block.length, ...block);
    }
    out.push(0);
  }
  out.push(0x3b);
  return Uint8Array.from(out);
}
