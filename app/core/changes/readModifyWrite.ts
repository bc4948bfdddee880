import { NothingSent, Unanswered } from '#/core/changes/ensureSuccess';
import { CompareTwoObj } from '#/core/helpers/data';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';

/** A document that can only be written whole, such as a list of rules, and that other users write, too. */
export type DocumentAccess<T> = {
  read: () => Promise<T>;
  write: (nextItem: T) => Promise<unknown>;
  /** For documents that come back with other fields than were sent. */
  isSame?: (nextItem: T, currentItem: T) => boolean;
  /** Milliseconds until a write can be read, if it takes longer than `SETTLE_MS`. */
  settles?: number;
};

/** Long enough for another user who pressed "Save" at the same time: his write has arrived by then. */
const SETTLE_MS = 2000;
const POLL_INTERVAL_MS = 1000;
const MAX_WRITES = 3;

/** Writes the document, and reads it every second meanwhile. Returns what was read last, or undefined. */
const writeAndWatch = async <T>({ read, write }: DocumentAccess<T>, nextItem: T): Promise<T | undefined> => {
  let seenItem: T | undefined;
  let isOver = false;
  const writing = write(nextItem).finally(() => {
    isOver = true;
  });
  const watch = async () => {
    for (await commonDelay(POLL_INTERVAL_MS); !isOver; await commonDelay(POLL_INTERVAL_MS)) {
      const current = await read().catch(() => undefined);
      if (!isOver) seenItem = current;
    }
  };
  void watch();
  await writing;
  return seenItem;
};

/**
 * Reads the document, applies `edit`, writes the result and reads it back. If another user wrote at the same time, applies
 * `edit` to his version and writes again. Throws if the change is still missing after `MAX_WRITES` writes. `edit` must return
 * an equal value if its change is already there.
 */
export const readModifyWrite = async <T>(whole: DocumentAccess<T>, edit: (currentItem: T) => T): Promise<void> => {
  const { read, isSame = CompareTwoObj, settles = SETTLE_MS } = whole;
  let current = await read().catch((error) => {
    throw error instanceof Unanswered ? new NothingSent(error.message) : error;
  });
  let sent: { before: T; next: T } | undefined;
  for (let tries = 0; ; tries++) {
    const nextItem = edit(current);
    // The cloud or device may store the change in its own notation: `edit` gives the same again, but the document has changed.
    // If it is as before, another user has undone the change.
    const isReworded = sent && isSame(nextItem, sent.next) && !isSame(current, sent.before);
    if (isSame(nextItem, current) || isReworded) return;
    if (tries === MAX_WRITES) {
      const isAsBefore = sent && isSame(current, sent.before);
      throw new Error(I18n.t(isAsBefore ? 'EditNetInfo.notTaken' : 'common.changedByOthers'));
    }
    sent = { before: current, next: nextItem };
    const seen = await writeAndWatch(whole, nextItem);
    const isOthers = seen !== undefined && !isSame(seen, current) && !isSame(seen, nextItem);
    await commonDelay(settles);
    // The write was confirmed, so it counts even if the document can't be read now.
    const latest = isOthers ? seen : await read().catch(() => undefined);
    if (latest === undefined) return;
    current = latest;
  }
};

/** Returns whether the change of `edit` is there. */
export const isChanged = async <T>(
  { read, isSame = CompareTwoObj }: DocumentAccess<T>,
  edit: (currentItem: T) => T,
): Promise<boolean> => {
  const current = await read();
  return isSame(edit(current), current);
};
