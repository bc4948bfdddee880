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
  const encryptedText = xchacha20poly1305(typeof key === 'string' ? keyOf(key) : key, nonce).encrypt(
    new TextEncoder().encode(text),
  );
  const nonceAndText = new Uint8Array(NONCE_BYTES + encryptedText.length);
  nonceAndText.set(nonce);
  nonceAndText.set(encryptedText, NONCE_BYTES);
  return toBase64(nonceAndText);
};

/** Throws if the text was encrypted with another key or has been changed. */
export const decipher = (enciphered: string, key: string | Uint8Array): string => {
  const nonceAndText = fromBase64(enciphered);
  const cipher = xchacha20poly1305(typeof key === 'string' ? keyOf(key) : key, nonceAndText.subarray(0, NONCE_BYTES));
  return new TextDecoder().decode(cipher.decrypt(nonceAndText.subarray(NONCE_BYTES)));
};
