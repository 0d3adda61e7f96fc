// Results are stored and compared by later releases: they must never change.
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

/** The text as UTF-8. */
export function utf8Bytes(text: string): number[] {
  return [...utf8ToBytes(text)];
}

/** 64 lower-case digits. */
export function hashHex(text: string): string {
  return bytesToHex(sha256(utf8ToBytes(text)));
}

/** The keyed signature of a text. */
export function sealHex(text: string, key: string): string {
  return bytesToHex(hmac(sha256, utf8ToBytes(key), utf8ToBytes(text)));
}
