import { randomBytes } from '@noble/ciphers/utils.js';
import { fromBase64, toBase64 } from '#/core/base64';
import { withRetries } from '#/core/storage/phoneStorage';
import { decipher, encipher } from '#/core/textCipher';
import { secureStore } from '#/platform/secureStore';

const KEY_NAME = 'atRest';
const KEY_BYTES = 32;

export type Vault = {
  seal: (text: string) => string;
  /** Returns null if the text was encrypted with a key that is lost. */
  unseal: (sealed: string) => string | null;
};

/** Returns the stored key, or null if there is none or it is damaged. */
const readKey = async () => {
  const storedKey = await secureStore.getItem(KEY_NAME);
  try {
    const key = fromBase64(storedKey ?? '');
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
 * Returns the vault, which encrypts secrets that are stored on the phone. Its random key is in the phone's secure
 * storage. Throws while that key can't be read or stored; the next call tries again.
 */
export const openVault = (): Promise<Vault> => {
  vault ??= open().catch((error) => {
    vault = undefined;
    throw new Error('the secure storage cannot be used now', { cause: error });
  });
  return vault;
};
