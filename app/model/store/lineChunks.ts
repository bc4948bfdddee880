import { getUUID } from '#/core/helpers/ids';
import { forEachInTurns } from '#/core/helpers/time';
import type { TextStorage } from '#/platform/storage/types';

export const CHUNK_SIZE = 32;

export type LineStorage = Pick<TextStorage, 'getItem' | 'setItem' | 'getAllKeys'>;

/** `since`: when it was written, in seconds; 0 for lines of earlier versions. */
type Line = { text: string; since: number };
type Chunk = { key: string; lines: Map<string, Line>; changes: number };

const toText = ({ lines }: Chunk): string =>
  [...lines.values()].map(({ text, since }) => `${since.toString(36)}\t${text}`).join('\n');

const toLine = (stored: string): Line => {
  const end = /^[[{]/.test(stored) ? -1 : stored.indexOf('\t');
  return { text: stored.slice(end + 1), since: Number.parseInt(stored.slice(0, Math.max(end, 0)), 36) || 0 };
};

/**
 * Lines of text by id, each a JSON text and what may follow it. They rest together in chunks, so that changing one writes
 * little and ten thousand are read in a few hundred reads. Each chunk is written by itself: on the phone a write of several
 * keys at once would make the other writes of that moment fail.
 */
export const createLineChunks = (storage: LineStorage, prefix: string) => {
  const chunks = new Set<Chunk>();
  const homes = new Map<string, Chunk>();
  /** Older lines of the same id: it was written anew while their chunk could not be read. */
  const doubles = new Map<string, Chunk[]>();
  /** Chunks that lie in storage otherwise than here, in the order in which they are to be written. */
  const stale = new Set<Chunk>();
  /** Unknown until the first look. */
  let unread: string[] | undefined;
  /** The clock may have been set back. */
  let latest = 0;

  const touch = (chunk: Chunk) => {
    chunk.changes++;
    stale.delete(chunk);
    stale.add(chunk);
  };

  const withRoom = (): Chunk => {
    for (const chunk of chunks) if (chunk.lines.size < CHUNK_SIZE) return chunk;
    const chunk: Chunk = { key: prefix + getUUID(), lines: new Map(), changes: 0 };
    chunks.add(chunk);
    return chunk;
  };

  const dropDoubles = (id: string) => {
    for (const chunk of doubles.get(id) ?? []) {
      chunk.lines.delete(id);
      touch(chunk);
    }
    doubles.delete(id);
  };

  const place = (id: string, line: Line, chunk: Chunk) => {
    const home = homes.get(id);
    const isNewest = (home?.lines.get(id)?.since ?? -1) < line.since;
    chunk.lines.set(id, line);
    if (isNewest) homes.set(id, chunk);
    const older = isNewest ? home : chunk;
    if (older) doubles.set(id, [...(doubles.get(id) ?? []), older]);
  };

  return {
    remove: (id: string) => {
      dropDoubles(id);
      const home = homes.get(id);
      if (!home) return;
      home.lines.delete(id);
      homes.delete(id);
      touch(home);
    },

    /** The line takes the place of all others of that id. */
    set: (id: string, text: string) => {
      const home = homes.get(id) ?? withRoom();
      if (home.lines.get(id)?.text !== text) {
        latest = Math.max(latest, Math.floor(Date.now() / 1000));
        home.lines.set(id, { text, since: latest });
        homes.set(id, home);
        touch(home);
      }
      dropDoubles(id);
    },

    /** When the line was written, as far as there is one. */
    since: (id: string): number | undefined => homes.get(id)?.lines.get(id)?.since,

    /** Older lines of it wait to be dropped. */
    hasOlder: (id: string): boolean => doubles.has(id),

    /** Every chunk has been read, and lies in storage as it is here. */
    isSettled: () => unread?.length === 0 && !stale.size,
    isRead: () => unread?.length === 0,

    /**
     * Hands every line that has not been read yet to `take`, which answers with its id, or fails when it cannot read the
     * line. A chunk that cannot be read now is left alone, and has its turn at the next call.
     */
    load: async (take: (text: string, since: number) => string) => {
      const ours = new Set([...chunks].map(({ key }) => key));
      const isStored = (key: string) => key.startsWith(prefix) && !ours.has(key);
      const keys = unread ?? (await storage.getAllKeys()).filter(isStored).sort();
      unread = [...keys];
      for (const key of keys) {
        let stored: string | null;
        try {
          stored = await storage.getItem(key);
        } catch (error) {
          console.error(`${key} cannot be read:`, error);
          continue;
        }
        unread = unread.filter((other) => other !== key);
        if (stored === null) continue;
        const chunk: Chunk = { key, lines: new Map(), changes: 0 };
        for (const line of stored.split('\n').filter(Boolean).map(toLine)) {
          try {
            place(take(line.text, line.since), line, chunk);
            latest = Math.max(latest, line.since);
          } catch (error) {
            console.error(`a line of ${key} cannot be read:`, error);
          }
        }
        chunks.add(chunk);
      }
    },

    /** Writes them all at once: one after the other they would mostly wait. One that fails leaves the others alone. */
    save: async () => {
      const failures: unknown[] = [];
      const write = async (chunk: Chunk) => {
        const { changes } = chunk;
        try {
          await storage.setItem(chunk.key, toText(chunk));
          if (chunk.changes === changes) stale.delete(chunk);
        } catch (error) {
          failures.push(error);
        }
      };
      const writes: Promise<void>[] = [];
      await forEachInTurns([...stale], (chunk) => void writes.push(write(chunk)));
      await Promise.all(writes);
      if (failures.length) throw failures[0];
    },
  };
};
