import { kvStorage } from '#/core/storage/kvStorage';

const KEY = 'dismissedShares';
const MAX_SHARES = 20;

/** Returns the codes of the offers that the user has dismissed. Their message may stay on the clipboard for long. */
export const readDismissedShares = (): Promise<string[]> => kvStorage.readData<string[]>(KEY).catch(() => []);

export const dismissShare = async (shareCode: string): Promise<string[]> =>
  (await kvStorage.update<string[]>(KEY, (codes = []) => [...new Set([shareCode, ...codes])].slice(0, MAX_SHARES))) ??
  [];
