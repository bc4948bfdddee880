import type { createLineChunks } from './lineChunks';

/** Stands for every record. */
const ALL = '*';

/** Takes a record's place: what was stored of it until then is void. */
const goneLine = (lnid: string): string => JSON.stringify([lnid]);

/**
 * Removes stored records for good. A record may have older lines in a part of the storage that can't be read now; until
 * all are read, a line in its place tells of the removal, also when the application ends before that.
 */
export const createRemovals = (lines: ReturnType<typeof createLineChunks>) => {
  /** Until when the stored lines of a record are void; undefined once all have been taken over. */
  let ends: Map<string, number> | undefined = new Map();

  /** Whatever is still to be read of the record is void. */
  const replace = (lnid: string): void => void ends?.set(lnid, Number.POSITIVE_INFINITY);

  /** Drops the lines that have turned out to be void. */
  const drop = (lnid: string): void => {
    // It goes when nothing is left that it speaks of.
    if (lnid === ALL) return;
    if (!ends?.has(lnid) || (lines.isRead() && !lines.hasOlder(lnid))) lines.remove(lnid);
    else lines.set(lnid, goneLine(lnid));
  };

  return {
    replace,
    drop,

    remove: (lnid: string): void => {
      replace(lnid);
      drop(lnid);
    },

    /** Speaks for the records that have not been read; the others are removed one by one. */
    removeUnread: (): void => {
      if (!ends) return;
      replace(ALL);
      lines.set(ALL, goneLine(ALL));
    },

    /** The id of the record whose removal a stored line tells of, if it does. */
    read: (line: string, since: number): string | undefined => {
      if (!line.startsWith('[')) return undefined;
      const [lnid] = JSON.parse(line) as [string];
      ends?.set(lnid, Math.max(ends.get(lnid) ?? 0, since));
      return lnid;
    },

    isVoid: (lnid: string, since: number): boolean =>
      since <= (ends?.get(lnid) ?? -1) || since < (ends?.get(ALL) ?? -1),

    /** To be called when what was read has been taken over. */
    settle: (): void => {
      if (lines.isSettled()) lines.remove(ALL);
      if (lines.isRead()) ends = undefined;
    },
  };
};
