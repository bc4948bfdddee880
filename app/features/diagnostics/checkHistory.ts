import { fromBase64, textToBase64 } from '#/core/base64';
import { kvStorage } from '#/core/storage/kvStorage';

const STORAGE_KEY = 'historyNetCheck';

type History<E> = Record<string, E>;

const decode = <E>(text: string | undefined): History<E> =>
  text ? JSON.parse(new TextDecoder().decode(fromBase64(text))) : {};

/** Changes the stored history. If it can't be read, it stays as it is. */
const changeHistory = async (work: (history: History<unknown>) => void) => {
  try {
    await kvStorage.update<string>(STORAGE_KEY, (text) => {
      const history = decode(text);
      work(history);
      return textToBase64(JSON.stringify(history));
    });
  } catch (error) {
    console.log('history of checks not changed', error);
  }
};

/** Returns the last Wi-Fi walk of a network, if this phone has one. */
export const readCheckHistory = async <E>(lnid: string): Promise<E | undefined> => {
  try {
    const history = decode<E>(await kvStorage.readData<string>(STORAGE_KEY));
    return Object.hasOwn(history, lnid) ? history[lnid] : undefined;
  } catch {
    return undefined;
  }
};

export const saveCheckHistory = (lnid: string, entry: object): Promise<void> =>
  changeHistory((history) => {
    history[lnid] = entry;
  });

/** Changes a part of the entry; the rest stays. */
export const addToCheckHistory = (lnid: string, part: object): Promise<void> =>
  changeHistory((history) => {
    history[lnid] = { ...(history[lnid] as object | undefined), ...part };
  });

export const removeCheckHistory = (lnid: string): Promise<void> =>
  changeHistory((history) => {
    delete history[lnid];
  });
