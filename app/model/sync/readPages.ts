import type { Reply } from '#/services/cloud/cloudCall';
import type { SyncRun } from './syncRun';

/**
 * Reads page after page until an empty one. True when the list was read to its end, false when a page was refused or
 * the run has to stop. Fails when no answer comes.
 */
export const readPages = async <R, T>(
  run: SyncRun,
  read: (page: number) => Promise<Reply<R>>,
  listOf: (reply: Reply<R>) => T[] | undefined,
  takePage: (list: T[]) => Promise<void> | void,
): Promise<boolean> => {
  for (let page = 1; ; page++) {
    const reply = await read(page);
    if (run.over) return false;
    const given = listOf(reply);
    const list = Array.isArray(given) ? given : [];
    if (list.length) await takePage(list);
    if (run.over || reply.code !== 0) return false;
    if (!list.length) return true;
    if (run.stop) return false;
  }
};
