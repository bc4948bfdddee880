import type { Reply } from '#/services/cloud/cloudCall';
import type { SyncRun } from './syncRun';

const MAX_PARALLEL_PAGES = 4;

/**
 * Reads page after page until an empty one. Requests the next page while one is taken over, and several at once up to
 * `expectedPages`. Returns true if the list was read to its end, false if a page was refused, the first one had no
 * list, or the run is over. Throws if no answer comes.
 */
export const readPages = async <R, T>(
  run: SyncRun,
  read: (page: number) => Promise<Reply<R>>,
  listOf: (reply: Reply<R>) => T[] | undefined,
  takePage: (list: T[]) => Promise<void> | void,
  expectedPages = 1,
): Promise<boolean> => {
  const onTheirWay: Promise<Reply<R>>[] = [];
  let asked = 0;
  const askFor = (page: number) => {
    const last = Math.max(page, Math.min(page + MAX_PARALLEL_PAGES - 1, expectedPages));
    while (asked < last) {
      const reply = read(++asked);
      // It may fail when nobody waits for it any more.
      reply.catch(() => {});
      onTheirWay.push(reply);
    }
  };
  askFor(1);
  for (let page = 1; ; page++) {
    const reply = (await onTheirWay.shift()) as Reply<R>;
    if (run.over) return false;
    const givenItems = listOf(reply);
    const list = Array.isArray(givenItems) ? givenItems : [];
    // Some services end a list with a page that has none.
    if (page === 1 && !Array.isArray(givenItems)) return false;
    const isLast = reply.code !== 0 || !list.length;
    if (!isLast) askFor(page + 1);
    if (list.length) await takePage(list);
    if (isLast) return reply.code === 0 && !list.length;
    if (run.over) return false;
  }
};
