import { getUserProfileQuestions } from './profile';
import { isIncomplete } from './questions/answers';

/** Accounts that aren't asked until the next start: their users have just signed in, or postponed it. */
const later = new Set<string>();

export const askForProfileLater = (account: string) => later.add(account);

/** Returns whether to ask the user for his profile now: needed answers are missing. */
export const isProfileWanted = async (account: string): Promise<boolean> => {
  if (later.has(account)) return false;
  const { list = [] } = await getUserProfileQuestions();
  return isIncomplete(list);
};
