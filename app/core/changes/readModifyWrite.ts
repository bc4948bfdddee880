import { sayNothingSent } from '#/core/changes/ensureSuccess';
import { CompareTwoObj } from '#/core/helpers/data';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';

/** A document that can only be written whole, such as a list of rules, and that other users write, too. */
export type DocumentAccess<T> = {
  read: () => Promise<T>;
  write: (document: T) => Promise<unknown>;
  /** For documents that come back with other fields than were sent. */
  isSame?: (document: T, otherDocument: T) => boolean;
  /** Milliseconds until a write can be read, if it takes longer than `SETTLE_MS`. */
  settles?: number;
};

/** Long enough for another user who pressed "Save" at the same time: his write has arrived by then. */
const SETTLE_MS = 2000;
const MAX_WRITES = 3;

/**
 * Changes a document of the cloud or a device that can only be written whole: reads it, applies `edit`, writes the
 * result and reads it back. If another user has overwritten it, applies `edit` to his version and writes again. Throws if
 * the change is still missing after `MAX_WRITES` writes. `edit` must return an equal value if its change is already there.
 */
export const readModifyWrite = async <T>(access: DocumentAccess<T>, edit: (document: T) => T): Promise<void> => {
  const { read, write, isSame = CompareTwoObj, settles = SETTLE_MS } = access;
  let current = await read().catch(sayNothingSent);
  let lastWrite: { before: T; after: T } | undefined;
  for (let writes = 0; ; writes++) {
    const after = edit(current);
    const isUndone = !!lastWrite && isSame(current, lastWrite.before);
    // The cloud or device may store the change in its own notation: `edit` gives the same again, but the document has
    // changed.
    const isReworded = !!lastWrite && !isUndone && isSame(after, lastWrite.after);
    if (isSame(after, current) || isReworded) return;
    if (writes === MAX_WRITES) throw new Error(I18n.t(isUndone ? 'EditNetInfo.notTaken' : 'common.changedByOthers'));

    lastWrite = { before: current, after };
    await write(after);
    await commonDelay(settles);
    const latest = await read().catch(() => undefined);
    // The write was confirmed; only reading it back has failed.
    if (latest === undefined) return;
    current = latest;
  }
};

/** Returns whether the change of `edit` is there. */
export const isChanged = async <T>(
  { read, isSame = CompareTwoObj }: DocumentAccess<T>,
  edit: (document: T) => T,
): Promise<boolean> => {
  const current = await read();
  return isSame(edit(current), current);
};
