import type { Reply } from '#/services/cloud/cloudCall';
import type { SyncRun } from './syncRun';

const MAX_PARALLEL_PAGES = 4;

/**
 * Reads a list from the cloud page by page until an empty page comes, and calls `takePage` with each. Requests the next
 * page while one is taken over, and several at once up to `expectedPages`. Returns true if the list was read to its
 * end, false if a page was refused, the first one had no list, or the synchronisation is over. Throws if no answer
 * comes.
 */
export const readPages = async <R, T>(
  run: SyncRun,
  read: (page: number) => Promise<Reply<R>>,
  listOf: (reply: Reply<R>) => T[] | undefined,
  takePage: (list: T[]) => Promise<void> | void,
  expectedPages = 1,
): Promise<boolean> => {
  const replies: Promise<Reply<R>>[] = [];
  let lastRequested = 0;
  /** Requests this page, and those after it that are expected. */
  const requestFrom = (page: number) => {
    const lastPage = Math.max(page, Math.min(page + MAX_PARALLEL_PAGES - 1, expectedPages));
    while (lastRequested < lastPage) {
      const reply = read(++lastRequested);
      // It may fail when nobody waits for it any more.
      reply.catch(() => {});
      replies.push(reply);
    }
  };
  requestFrom(1);
  for (let page = 1; ; page++) {
    const reply = (await replies.shift()) as Reply<R>;
    if (run.over) return false;
    const listInReply = listOf(reply);
    // Some services end a list with a page that has none.
    if (page === 1 && !Array.isArray(listInReply)) return false;
    const list = Array.isArray(listInReply) ? listInReply : [];
    const isLast = reply.code !== 0 || !list.length;
    if (!isLast) requestFrom(page + 1);
    if (list.length) await takePage(list);
    if (isLast) return reply.code === 0 && !list.length;
    if (run.over) return false;
  }
};
