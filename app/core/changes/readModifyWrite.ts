import { NothingSent, Unanswered } from '#/core/changes/ensureSuccess';
import { CompareTwoObj } from '#/core/helpers/data';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';

/** Something that can only be read and written whole, such as a list of rules, while others write it, too. */
export type DocumentAccess<T> = {
  read: () => Promise<T>;
  write: (next: T) => Promise<unknown>;
  /** Where the other side gives back other fields than it was sent. */
  isSame?: (next: T, now: T) => boolean;
  /** How long a write needs until it can be read, in milliseconds, where that is longer than `SETTLE_MS`. */
  settles?: number;
};

/** Long enough for another user who pressed "Save" at the same time: his write has arrived by then. */
const SETTLE_MS = 2000;
const POLL_INTERVAL_MS = 1000;
const MAX_WRITES = 3;

/** Writes, and gives what others have written before it arrived; undefined when nobody was seen there. */
const writeAndWatch = async <T>({ read, write }: DocumentAccess<T>, next: T): Promise<T | undefined> => {
  let seen: T | undefined;
  let isOver = false;
  const writing = write(next).finally(() => {
    isOver = true;
  });
  const watch = async () => {
    for (await commonDelay(POLL_INTERVAL_MS); !isOver; await commonDelay(POLL_INTERVAL_MS)) {
      const now = await read().catch(() => undefined);
      if (!isOver) seen = now;
    }
  };
  void watch();
  await writing;
  return seen;
};

/**
 * Changes a part of it: `edit` gives the same again where that part is changed already. It begins with what is there at that
 * moment. What others have written meanwhile is kept, and what they took away by theirs is written again. Fails when they
 * take it away each time.
 */
export const readModifyWrite = async <T>(whole: DocumentAccess<T>, edit: (now: T) => T): Promise<void> => {
  const { read, isSame = CompareTwoObj, settles = SETTLE_MS } = whole;
  let now = await read().catch((error) => {
    throw error instanceof Unanswered ? new NothingSent(error.message) : error;
  });
  let sent: { before: T; next: T } | undefined;
  for (let tries = 0; ; tries++) {
    const next = edit(now);
    // Where nobody else has changed anything, the other side keeps what it took in words of its own. What is as it was before
    // has been put back.
    const isReworded = sent && isSame(next, sent.next) && !isSame(now, sent.before);
    if (isSame(next, now) || isReworded) return;
    if (tries === MAX_WRITES) {
      const isAsBefore = sent && isSame(now, sent.before);
      throw new Error(I18n.t(isAsBefore ? 'EditNetInfo.notTaken' : 'common.changedByOthers'));
    }
    sent = { before: now, next };
    const seen = await writeAndWatch(whole, next);
    const isOthers = seen !== undefined && !isSame(seen, now) && !isSame(seen, next);
    await commonDelay(settles);
    // What was confirmed stands, also where nobody can look any more.
    const left = isOthers ? seen : await read().catch(() => undefined);
    if (left === undefined) return;
    now = left;
  }
};

/** Whether it has been changed so. */
export const isChanged = async <T>(
  { read, isSame = CompareTwoObj }: DocumentAccess<T>,
  edit: (now: T) => T,
): Promise<boolean> => {
  const now = await read();
  return isSame(edit(now), now);
};
