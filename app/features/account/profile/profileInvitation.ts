import { getUserProfileQuestions } from './profile';
import { isIncomplete } from './questions/answers';

/** Accounts that are left alone until the application starts anew: their user has just signed in, or has put it off. */
const later = new Set<string>();

export const askForProfileLater = (account: string) => later.add(account);

/** Whether the user is to be asked about himself now: the cloud still lacks answers that it needs. */
export const isProfileWanted = async (account: string): Promise<boolean> => {
  if (later.has(account)) return false;
  const { list = [] } = await getUserProfileQuestions();
  return isIncomplete(list);
};
