import type { createLineChunks } from './lineChunks';

/** Stands for every record. */
const ALL = '*';

/** Takes a record's place: what was stored of it until then is void. */
const goneLine = (lnid: string): string => JSON.stringify([lnid]);

/**
 * Removes stored records for good. A record may have older lines in a part of the storage that can't be read now; until
 * all are read, a line in its place tells of the removal, also when the application ends before that. If the record is
 * there anew, the same stands before its own line.
 */
export const createRemovals = (lines: ReturnType<typeof createLineChunks>) => {
  /** Until when the stored lines of a record are void; undefined once all have been taken over. */
  let ends: Map<string, number> | undefined = new Map();
  /** The same for the next start, when the record's new line is among those that are read: always before that line. */
  const lastEnds = new Map<string, number>();

  /** Whatever is still to be read of the record is void. */
  const replace = (lnid: string): void => {
    if (!ends) return;
    ends.set(lnid, Number.POSITIVE_INFINITY);
    lastEnds.set(lnid, Math.floor(Date.now() / 1000) - 1);
  };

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

    /** A record's line as it is to be stored. */
    toStored: (lnid: string, line: string): string => {
      const end = ends?.has(lnid) ? lastEnds.get(lnid) : undefined;
      return end === undefined ? line : `${JSON.stringify([lnid, end])}\t${line}`;
    },

    /** What is stored: a record's line, or the id of one that was removed, or both when it is there anew. */
    read: (stored: string, since: number): { gone?: string; line?: string } => {
      if (!stored.startsWith('[')) return { line: stored };
      const [removal = '', ...line] = stored.split('\t');
      const [gone, end] = JSON.parse(removal) as [string, number?];
      ends?.set(gone, Math.max(ends.get(gone) ?? 0, end ?? since));
      lastEnds.set(gone, Math.max(lastEnds.get(gone) ?? 0, end ?? since - 1));
      return { gone, line: line.join('\t') };
    },

    isVoid: (lnid: string, since: number): boolean =>
      since <= (ends?.get(lnid) ?? -1) || since < (ends?.get(ALL) ?? -1),

    /** To be called when what was read has been taken over. */
    settle: (): void => {
      if (lines.isSettled()) lines.remove(ALL);
      if (!lines.isRead()) return;
      ends = undefined;
      lastEnds.clear();
    },
  };
};
