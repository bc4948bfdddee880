import { kvStorage } from '#/core/storage/kvStorage';

const SAVED = 'savedProfiles';

/** Whether the account's user has told about himself, on this phone. */
export const isProfileSaved = async (account: string): Promise<boolean> => {
  const saved = await kvStorage.readData<string[]>(SAVED).catch((): string[] => []);
  return saved.includes(account);
};

export const noteProfile = (account: string): Promise<unknown> =>
  kvStorage.update<string[]>(SAVED, (saved) => [...new Set([...(saved ?? []), account])]);
