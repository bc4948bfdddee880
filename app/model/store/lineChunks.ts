import { getUUID } from '#/core/helpers/ids';
import type { TextStorage } from '#/platform/storage/types';

export const CHUNK_SIZE = 32;

export type LineStorage = Pick<TextStorage, 'getItem' | 'setItem' | 'getAllKeys'>;

type Chunk = { key: string; lines: Map<string, string> };

/**
 * Lines of text by id. They rest together in chunks, so that changing one writes little and ten thousand are read in
 * a few hundred reads. Each chunk is written by itself: on the phone a write of several keys at once would make the
 * other writes of that moment fail.
 */
export const createLineChunks = (storage: LineStorage, prefix: string) => {
  const chunks = new Set<Chunk>();
  const homes = new Map<string, Chunk>();
  /** Chunks that lie in storage otherwise than here. */
  const stale = new Set<Chunk>();

  const withRoom = (): Chunk => {
    for (const chunk of chunks) if (chunk.lines.size < CHUNK_SIZE) return chunk;
    const chunk: Chunk = { key: prefix + getUUID(), lines: new Map() };
    chunks.add(chunk);
    return chunk;
  };

  const remove = (id: string) => {
    const home = homes.get(id);
    if (!home) return;
    home.lines.delete(id);
    homes.delete(id);
    stale.add(home);
  };

  return {
    remove,

    set: (id: string, line: string) => {
      if (homes.get(id)?.lines.get(id) === line) return;
      const home = homes.get(id) ?? withRoom();
      home.lines.set(id, line);
      homes.set(id, home);
      stale.add(home);
    },

    /** Hands every line to `take`, which answers with its id, or fails when it cannot read the line. */
    load: async (take: (line: string) => string) => {
      const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(prefix)).sort();
      for (const key of keys) {
        // A chunk that cannot be read now is left alone: it may be readable at the next start.
        const text = await storage.getItem(key).catch((error) => console.error(`${key} cannot be read:`, error));
        if (typeof text !== 'string') continue;
        const chunk: Chunk = { key, lines: new Map() };
        for (const line of text.split('\n').filter(Boolean)) {
          try {
            const id = take(line);
            remove(id);
            chunk.lines.set(id, line);
            homes.set(id, chunk);
          } catch (error) {
            console.error(`a line of ${key} cannot be read:`, error);
          }
        }
        chunks.add(chunk);
      }
    },

    save: async () => {
      for (const chunk of [...stale]) {
        stale.delete(chunk);
        try {
          await storage.setItem(chunk.key, [...chunk.lines.values()].join('\n'));
        } catch (error) {
          stale.add(chunk);
          throw error;
        }
      }
    },
  };
};
