/// <reference types="node" />
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { randomBytes } from '@noble/ciphers/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';

/**
 * The cipher needs a key of 32 bytes, which the hash yields for a phrase of any length.
 */
const keyOf = (phrase: string) => sha256(new TextEncoder().encode(phrase));

export const encipher = (text: string, phrase: string): string => {
  // Must be new for each call, as the key stays the same for a phrase. `decipher` expects these 24
  // bytes in front.
  const nonce = randomBytes(24);
  const sealed = xchacha20poly1305(keyOf(phrase), nonce).encrypt(new TextEncoder().encode(text));
  return Buffer.concat([nonce, sealed]).toString('base64');
};

/** Returns the text, or null if it was enciphered with another phrase. */
export const decipher = (enciphered: string, phrase: string): string | null => {
  try {
    const whole = new Uint8Array(Buffer.from(enciphered, 'base64'));
    return new TextDecoder().decode(
      xchacha20poly1305(keyOf(phrase), whole.subarray(0, 24)).decrypt(whole.subarray(24)),
    );
  } catch {
    // Altered or truncated input ends here as well, because decryption checks an authentication
    // tag.
    return null;
  }
};
