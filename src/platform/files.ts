/** Long texts that the phone keeps as files: its storage has little room. They are sealed like everything there. */
import {File, Paths} from 'expo-file-system';

import {seal, unseal} from './vault';

const fileOf = (name: string) => new File(Paths.document, name);

export async function writeFile(name: string, text: string): Promise<void> {
  const sealed = await seal(text);
  fileOf(name).write(sealed);
}

/** Null when there is none. */
export async function readFile(name: string): Promise<string | null> {
  const file = fileOf(name);
  return file.exists ? unseal(await file.text()) : null;
}

export async function removeFile(name: string): Promise<void> {
  const file = fileOf(name);
  if (file.exists) file.delete();
}
