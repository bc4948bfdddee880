import { commonDelay } from '#/core/helpers/time';
import { demandList } from '#/services/cloud/cloudCall';

// The cloud leaves empty lists out of its answers, but a disturbed answer lacks its list, too. Whoever writes such a
// list anew must not take it for empty: all its entries would be lost.

/** Returns the list in an answer, or undefined if it is missing. */
type ListOf<T> = (answer: T) => unknown[] | null | undefined;

/** Long enough for a short disturbance to pass: `cloudCall` asks again, too, but at once. */
const RETRY_DELAY_MS = 3000;

/** Reads an answer of the cloud, and reads it again after some seconds if its list is missing. */
export const readPatiently = async <T>(read: () => Promise<T>, listOf: ListOf<T>): Promise<T> => {
  const answer = await read();
  if (listOf(answer)) return answer;
  await commonDelay(RETRY_DELAY_MS);
  return read();
};

/** If all answers lack a list for longer than this, another user has emptied it. */
const MAX_DISTURBANCE_MS = 60_000;

/**
 * The lists that had entries when the phone last read them, by name. `missingSince`: when an answer lacked the list for
 * the first time since.
 */
const filledLists = new Map<string, { missingSince?: number }>();

/** Notes whether a list has entries, for `readToReplace`. */
export const noteList = (name: string, list: unknown[] | null | undefined) => {
  if (list?.length) filledLists.set(name, {});
  else filledLists.delete(name);
};

/** Notes before a write if it empties the list: the cloud may leave it out from then on. */
export const noteWrite = (name: string, list: unknown[]) => {
  if (!list.length) filledLists.delete(name);
};

/** Reads an answer of the cloud with a list. `name`: tells the list from all others. */
export type ReadList = <T>(name: string, read: () => Promise<T>, listOf: ListOf<T>) => Promise<T>;

/** Reads a list to show it. If it is missing, it counts as empty. */
export const readToShow: ReadList = async (name, read, listOf) => {
  const answer = await read();
  noteList(name, listOf(answer));
  return answer;
};

/**
 * Reads a list to write it anew. Throws if it is missing although it had entries when it was last read. If it is still
 * missing after a minute, it counts as empty.
 */
export const readToReplace: ReadList = async (name, read, listOf) => {
  const answer = await readPatiently(read, listOf);
  const list = listOf(answer);
  const filledList = filledLists.get(name);
  if (!list && filledList) {
    filledList.missingSince ??= Date.now();
    if (Date.now() - filledList.missingSince < MAX_DISTURBANCE_MS) demandList(list);
  }
  noteList(name, list);
  return answer;
};
