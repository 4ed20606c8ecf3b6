/** Pictures, and texts for the support team. They stand beside the outbox, which is written with each change. */
import {decrypt, encrypt} from '@/core/cipher';
import {envVars} from '@/core/config';
import {logFailure} from '@/core/logger';
import {StorageKeys} from '@/core/storageKeys';
import {readFile, removeFile, writeFile} from '@/platform/files';

import type {Waiting} from '.';

/** Of this run, for a phone that can't keep them. */
const contents = new Map<string, string>();

const fileOf = ({id}: Waiting): string => StorageKeys.OUTBOX_CONTENT + id;

/** The texts hold the log. */
const isSecret = ({is}: Waiting): boolean => is === 'help';

export async function keepContent(item: Waiting, content: string, isNeeded: () => boolean): Promise<void> {
  contents.set(item.id, content);
  if (!content) return;
  await writeFile(fileOf(item), isSecret(item) ? encrypt(content, envVars.STORAGE_PASSPHRASE) : content);
  if (!isNeeded()) dropContent(item);
}

/** At once, unless it is from an earlier run. */
export function contentOf(item: Waiting): string | Promise<string> {
  return contents.get(item.id) ?? stored(item);
}

async function stored(item: Waiting): Promise<string> {
  const text = (await readFile(fileOf(item))) ?? '';
  return text && isSecret(item) ? decrypt(text, envVars.STORAGE_PASSPHRASE) : text;
}

export function dropContent(item: Waiting): void {
  contents.delete(item.id);
  removeFile(fileOf(item)).catch((error) => logFailure('Could not remove what was sent', error));
}
