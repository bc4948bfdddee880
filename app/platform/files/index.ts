import * as FileSystem from 'expo-file-system/legacy';
import type { Files, StoredFile } from './types';

export type * from './types';

const { EncodingType } = FileSystem;

const describe = async (path: string): Promise<StoredFile | null> => {
  const info = await FileSystem.getInfoAsync(path);
  if (!info.exists || info.isDirectory) return null;
  return { name: path.split('/').pop() ?? '', path, size: info.size, modified: info.modificationTime * 1000 };
};

const makeRoomFor = (path: string) =>
  FileSystem.makeDirectoryAsync(path.slice(0, path.lastIndexOf('/')), { intermediates: true });

let lastJob = 0;

export const files: Files = {
  documentFolder: FileSystem.documentDirectory ?? '',
  cacheFolder: FileSystem.cacheDirectory ?? '',

  download: ({ url, path, headers, readTimeout = 0, onProgress, progressStep = 1 }) => {
    let ended: Error | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let reported = 0;
    const end = (reason: string) => {
      ended ??= new Error(reason);
      void task.cancelAsync().catch(() => {});
    };
    const wait = (next: () => void) => {
      timer = setTimeout(next, readTimeout / 2);
    };
    const restartTimer = () => {
      clearTimeout(timer);
      // After sleeping, an iPhone runs this timer before it reports what came meanwhile. So it waits in two halves.
      if (readTimeout) wait(() => wait(() => end('Nothing came in time')));
    };
    const task = FileSystem.createDownloadResumable(url, path, { headers }, (progress) => {
      restartTimer();
      const received = progress.totalBytesWritten;
      const total = Math.max(0, progress.totalBytesExpectedToWrite);
      const percent = total ? (received / total) * 100 : 0;
      if (total && percent < reported + progressStep && received < total) return;
      reported = percent;
      onProgress?.(received, total);
    });
    const run = async () => {
      restartTimer();
      try {
        await makeRoomFor(path);
        if (ended) throw ended;
        const reply = await task.downloadAsync();
        if (ended || !reply) throw ended ?? new Error('The download was stopped');
        return { statusCode: reply.status, size: (await describe(path))?.size ?? 0 };
      } catch (error) {
        await FileSystem.deleteAsync(path, { idempotent: true });
        throw ended ?? error;
      } finally {
        clearTimeout(timer);
      }
    };
    lastJob += 1;
    return { jobId: lastJob, done: run(), stop: () => end('The download was stopped') };
  },

  exists: async (path) => (await FileSystem.getInfoAsync(path)).exists,
  list: async (folder) => {
    const base = folder.endsWith('/') ? folder : `${folder}/`;
    if (!(await FileSystem.getInfoAsync(base)).exists) return [];
    const names = await FileSystem.readDirectoryAsync(base);
    const found = await Promise.all(names.map((name) => describe(base + name)));
    return found.filter((file) => file !== null);
  },
  readText: (path) => FileSystem.readAsStringAsync(path),
  readBase64: (path, position, length) =>
    FileSystem.readAsStringAsync(path, { encoding: EncodingType.Base64, position, length }),
  writeText: async (path, text) => {
    await makeRoomFor(path);
    await FileSystem.writeAsStringAsync(path, text);
  },
  writeBase64: async (path, data) => {
    await makeRoomFor(path);
    await FileSystem.writeAsStringAsync(path, data, { encoding: EncodingType.Base64 });
  },
  remove: (path) => FileSystem.deleteAsync(path, { idempotent: true }),
  move: async (from, to) => {
    await makeRoomFor(to);
    await FileSystem.moveAsync({ from, to });
  },
  // The phone's `FormData` takes a file by its address, and only with a type.
  uploadSource: async (uri, name, mime) => ({ uri, name, type: mime || 'application/octet-stream' }) as unknown as Blob,
  viewAddress: async (path) => path,
};
