import { randomBytes } from '@noble/ciphers/utils.js';
import { fromBase64, toBase64 } from '#/core/base64';
import { withRetries } from '#/core/storage/phoneStorage';
import { decipher, encipher } from '#/core/textCipher';
import { secureStore } from '#/platform/secureStore';

const KEY_NAME = 'atRest';
const KEY_BYTES = 32;

export type Vault = {
  seal: (text: string) => string;
  /** Null when the text was sealed under a key that is gone. */
  unseal: (sealed: string) => string | null;
};

/** The stored key, or null when there is none that could have sealed anything. */
const readKey = async () => {
  const stored = await secureStore.getItem(KEY_NAME);
  try {
    const key = fromBase64(stored ?? '');
    return key.length === KEY_BYTES ? key : null;
  } catch {
    return null;
  }
};

const makeKey = async () => {
  const key = randomBytes(KEY_BYTES);
  await withRetries(() => secureStore.setItem(KEY_NAME, toBase64(key)));
  return key;
};

const open = async (): Promise<Vault> => {
  const key = (await withRetries(readKey)) ?? (await makeKey());
  return {
    seal: (text) => encipher(text, key),
    unseal: (sealed) => {
      try {
        return decipher(sealed, key);
      } catch {
        return null;
      }
    },
  };
};

let vault: Promise<Vault> | undefined;

/**
 * What rests on the phone and must not be read by others is sealed with one random key from its secure storage. Fails
 * while that key cannot be read or kept; the next call tries again.
 */
export const openVault = (): Promise<Vault> => {
  vault ??= open().catch((error) => {
    vault = undefined;
    throw new Error('the secure storage cannot be used now', { cause: error });
  });
  return vault;
};
