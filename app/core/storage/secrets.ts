import { randomBytes } from '@noble/ciphers/utils.js';
import { fromBase64, toBase64 } from '#/core/base64';
import { decipher, encipher } from '#/core/textCipher';
import { secureStore } from '#/platform/secureStore';

const KEY_NAME = 'atRest';
const KEY_LENGTH = 32;
const TRIES = 3;
const PAUSE = 200;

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
    return key.length === KEY_LENGTH ? key : null;
  } catch {
    return null;
  }
};

/** Undefined when the secure storage cannot be read now, as on a phone that has just been switched on. */
const findKey = async () => {
  for (let tries = TRIES; tries; tries--) {
    try {
      return await readKey();
    } catch (error) {
      console.log('secure storage', error);
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
    }
  }
  return undefined;
};

const vaultOf = (key: Uint8Array): Vault => ({
  seal: (text) => encipher(text, key),
  unseal: (sealed) => {
    try {
      return decipher(sealed, key);
    } catch {
      return null;
    }
  },
});

let vault: Promise<Vault> | undefined;

const open = async (): Promise<Vault> => {
  const stored = await findKey();
  // The application must start all the same, and must not lose the key that lies there: the next call tries again.
  if (stored === undefined) vault = undefined;
  const key = stored ?? randomBytes(KEY_LENGTH);
  if (stored === null) await secureStore.setItem(KEY_NAME, toBase64(key)).catch(() => {});
  return vaultOf(key);
};

/** What rests on the phone and must not be read by others is sealed with one random key from its secure storage. */
export const openVault = (): Promise<Vault> => {
  vault ??= open();
  return vault;
};

export const seal = async (text: string) => (await openVault()).seal(text);
export const unseal = async (sealed: string) => (await openVault()).unseal(sealed);
