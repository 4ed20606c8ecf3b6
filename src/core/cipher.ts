/**
 * Text under a passphrase, in the salted form of OpenSSL: Base64 of "Salted__", 8 random bytes and the text in
 * AES-256-CBC. Installed phones hold values in this form. Its key derivation is weak: it hides a value from a
 * glance at the storage and no more, so nothing else goes under it.
 */
import {cbc} from '@noble/ciphers/aes.js';
import {md5} from '@noble/hashes/legacy.js';
import {concatBytes, utf8ToBytes} from '@noble/hashes/utils.js';

import {randomBytes} from '@/platform/random';

import {base64ToBytes, bytesToBase64} from './base64';

const HEADER = utf8ToBytes('Salted__');
const SALT_END = HEADER.length + 8;
const KEY_BYTES = 32;
const IV_BYTES = 16;

function cipherFor(passphrase: string, salt: Uint8Array) {
  const secret = concatBytes(utf8ToBytes(passphrase), salt);
  let block: Uint8Array = new Uint8Array();
  let derived: Uint8Array = new Uint8Array();
  while (derived.length < KEY_BYTES + IV_BYTES) {
    block = md5(concatBytes(block, secret));
    derived = concatBytes(derived, block);
  }
  return cbc(derived.subarray(0, KEY_BYTES), derived.subarray(KEY_BYTES));
}

export function encrypt(text: string, passphrase: string): string {
  const salt = randomBytes(SALT_END - HEADER.length);
  return bytesToBase64(concatBytes(HEADER, salt, cipherFor(passphrase, salt).encrypt(utf8ToBytes(text))));
}

/** Throws when the text has another form or, nearly always, another passphrase. */
export function decrypt(stored: string, passphrase: string): string {
  const bytes = base64ToBytes(stored);
  if (HEADER.some((byte, place) => bytes[place] !== byte)) throw new Error('Not in the salted form.');
  const plain = cipherFor(passphrase, bytes.subarray(HEADER.length, SALT_END)).decrypt(
    bytes.subarray(SALT_END),
  );
  return new TextDecoder('utf-8', {fatal: true}).decode(plain);
}
