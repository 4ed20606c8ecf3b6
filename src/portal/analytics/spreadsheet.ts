import {base64ToBytes} from '@/core/base64';

const TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
const PART = 512;

/** A file made of plain parts, because not every phone can build the platform's own kind from bytes. */
interface ReportFile {
  name: string;
  type: string;
  parts: Uint8Array[];
}

export function spreadsheet(name: string, base64: string): ReportFile {
  const bytes = base64ToBytes(base64);
  const parts = Array.from({length: Math.ceil(bytes.length / PART)}, (_, place) =>
    bytes.subarray(place * PART, (place + 1) * PART),
  );
  return {name, type: TYPE, parts};
}

/** A phone keeps no reports. Says whether the file was saved. */
export const FileSaver = {savefile: (_file: ReportFile, _fileName: string): boolean => false};
