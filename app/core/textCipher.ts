import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { randomBytes } from '@noble/ciphers/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { fromBase64, toBase64 } from '#/core/base64';

const NONCE_BYTES = 24;
const keys = new Map<string, Uint8Array>();

const keyOf = (phrase: string) => {
  const key = keys.get(phrase) ?? sha256(new TextEncoder().encode(phrase));
  keys.set(phrase, key);
  return key;
};

/** Encrypts a text, as Base64. Only the same key decrypts it, and any change to it is noticed. */
export const encipher = (text: string, key: string | Uint8Array): string => {
  const nonce = randomBytes(NONCE_BYTES);
  const sealed = xchacha20poly1305(typeof key === 'string' ? keyOf(key) : key, nonce).encrypt(
    new TextEncoder().encode(text),
  );
  const whole = new Uint8Array(NONCE_BYTES + sealed.length);
  whole.set(nonce);
  whole.set(sealed, NONCE_BYTES);
  return toBase64(whole);
};

/** Throws if the text was encrypted with another key or has been changed. */
export const decipher = (enciphered: string, key: string | Uint8Array): string => {
  const whole = fromBase64(enciphered);
  const open = xchacha20poly1305(typeof key === 'string' ? keyOf(key) : key, whole.subarray(0, NONCE_BYTES));
  return new TextDecoder().decode(open.decrypt(whole.subarray(NONCE_BYTES)));
};
