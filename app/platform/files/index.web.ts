import { createStore, del, delMany, entries, get, keys, set } from 'idb-keyval';
import { fromBase64, toBase64 } from '#/core/base64';
import { client } from '../http/client';
import type { Files } from './types';

export type * from './types';

type StoredData = { data: ArrayBuffer; mime: string; modified: number };

const store = createStore('files', 'files');
const documentFolder = 'file:///documents/';

const isStoredHere = (path: string) => path.startsWith('file:');

const read = async (path: string): Promise<StoredData> => {
  if (!isStoredHere(path)) {
    const blob = await (await fetch(path)).blob();
    return { data: await blob.arrayBuffer(), mime: blob.type, modified: Date.now() };
  }
  const storedData = await get<StoredData>(path, store);
  if (!storedData) throw new Error(`There is no file ${path}`);
  return storedData;
};

const write = (path: string, data: ArrayBuffer, mime = '') => {
  if (!isStoredHere(path)) throw new Error(`${path} is no place for a file`);
  return set(path, { data, mime, modified: Date.now() } satisfies StoredData, store);
};

let lastJob = 0;

export const files: Files = {
  documentFolder,
  cacheFolder: 'file:///cache/',

  download: ({ url, path, headers, readTimeout = 0, onProgress, progressStep = 1 }) => {
    const stop = new AbortController();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const restartTimer = () => {
      clearTimeout(timer);
      if (readTimeout) timer = setTimeout(() => stop.abort(), readTimeout);
    };
    let reportedPercent = 0;
    /**
     * Downloads what is at the address and keeps it as a file under `path`. Stops if no data comes for `readTimeout`.
     */
    const downloadToPath = async () => {
      restartTimer();
      try {
        const reply = await client.get<ArrayBuffer>(url, {
          headers,
          responseType: 'arraybuffer',
          signal: stop.signal,
          validateStatus: () => true,
          onDownloadProgress: ({ loaded, total = 0 }) => {
            restartTimer();
            const percent = total ? (loaded / total) * 100 : 0;
            if (total && percent < reportedPercent + progressStep && loaded < total) return;
            reportedPercent = percent;
            onProgress?.(loaded, total);
          },
        });
        // Error pages are kept, too: the caller checks the status.
        const data = new Uint8Array(reply.data).slice().buffer;
        await write(path, data, `${reply.headers['content-type'] ?? ''}`.split(';')[0]);
        return { statusCode: reply.status, size: data.byteLength };
      } finally {
        clearTimeout(timer);
      }
    };
    lastJob += 1;
    return { jobId: lastJob, done: downloadToPath(), stop: () => stop.abort() };
  },

  exists: async (path) => (await get(path, store)) !== undefined,
  list: async (folder) => {
    const prefix = folder.endsWith('/') ? folder : `${folder}/`;
    return (await entries<string, StoredData>(store))
      .filter(([path]) => path.startsWith(prefix) && !path.slice(prefix.length).includes('/'))
      .map(([path, { data, modified }]) => ({
        name: path.slice(prefix.length),
        path,
        size: data.byteLength,
        modified,
      }));
  },
  readText: async (path) => new TextDecoder().decode((await read(path)).data),
  readBase64: async (path, from = 0, length = Number.POSITIVE_INFINITY) =>
    toBase64(new Uint8Array((await read(path)).data.slice(from, from + length))),
  writeText: (path, text) => write(path, new TextEncoder().encode(text).slice().buffer, 'text/plain'),
  writeBase64: (path, data) => write(path, fromBase64(data).slice().buffer),
  remove: async (path) => {
    const paths = await keys<string>(store);
    await delMany(
      paths.filter((otherPath) => otherPath === path || otherPath.startsWith(`${path}/`)),
      store,
    );
  },
  move: async (from, to) => {
    const { data, mime } = await read(from);
    await write(to, data, mime);
    if (isStoredHere(from)) await del(from, store);
  },
  uploadSource: async (path, name, mime) => {
    const { data, mime: storedMime } = await read(path);
    // Phones encode the name, too.
    return new File([data], encodeURIComponent(name), { type: mime ?? storedMime });
  },
  viewAddress: async (path) => {
    if (!isStoredHere(path)) return path;
    const { data, mime } = await read(path);
    return URL.createObjectURL(new Blob([data], { type: mime }));
  },
};
