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
  /** The key could not be read now: what this vault seals, nobody can read after the next start. */
  isPassing?: boolean;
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

const vaultOf = (key: Uint8Array, isPassing: boolean): Vault => ({
  isPassing,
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
  return vaultOf(key, stored === undefined);
};

/** What rests on the phone and must not be read by others is sealed with one random key from its secure storage. */
export const openVault = (): Promise<Vault> => {
  vault ??= open();
  return vault;
};

/** For values that are changed as a whole: fails rather than to take what can't be read now for absent. */
export const openLastingVault = async (): Promise<Vault> => {
  const opened = await openVault();
  if (opened.isPassing) throw new Error('the secure storage cannot be read now');
  return opened;
};
