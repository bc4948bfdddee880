import * as FileSystem from 'expo-file-system/legacy';
import type { Files, StoredFile } from './types';

export type * from './types';

const { EncodingType } = FileSystem;

const readFileInfo = async (path: string): Promise<StoredFile | null> => {
  const info = await FileSystem.getInfoAsync(path);
  if (!info.exists || info.isDirectory) return null;
  return { name: path.split('/').pop() ?? '', path, size: info.size, modified: info.modificationTime * 1000 };
};

/** Makes the folder in which the file will lie. */
const makeFolderOf = (path: string) =>
  FileSystem.makeDirectoryAsync(path.slice(0, path.lastIndexOf('/')), { intermediates: true });

let lastJob = 0;

export const files: Files = {
  documentFolder: FileSystem.documentDirectory ?? '',
  cacheFolder: FileSystem.cacheDirectory ?? '',

  download: ({ url, path, headers, readTimeout = 0, onProgress, progressStep = 1 }) => {
    /** Why the download has ended early. */
    let failure: Error | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let reportedPercent = 0;
    const end = (reason: string) => {
      failure ??= new Error(reason);
      void task.cancelAsync().catch(() => {});
    };
    const waitHalf = (then: () => void) => {
      timer = setTimeout(then, readTimeout / 2);
    };
    const restartTimer = () => {
      clearTimeout(timer);
      // After sleeping, an iPhone runs this timer before it reports what came meanwhile. So it waits in two halves.
      if (readTimeout) waitHalf(() => waitHalf(() => end('Nothing came in time')));
    };
    const task = FileSystem.createDownloadResumable(url, path, { headers }, (progress) => {
      restartTimer();
      const received = progress.totalBytesWritten;
      const total = Math.max(0, progress.totalBytesExpectedToWrite);
      const percent = total ? (received / total) * 100 : 0;
      if (total && percent < reportedPercent + progressStep && received < total) return;
      reportedPercent = percent;
      onProgress?.(received, total);
    });
    const download = async () => {
      restartTimer();
      try {
        await makeFolderOf(path);
        if (failure) throw failure;
        const reply = await task.downloadAsync();
        if (failure || !reply) throw failure ?? new Error('The download was stopped');
        return { statusCode: reply.status, size: (await readFileInfo(path))?.size ?? 0 };
      } catch (error) {
        await FileSystem.deleteAsync(path, { idempotent: true });
        throw failure ?? error;
      } finally {
        clearTimeout(timer);
      }
    };
    lastJob += 1;
    return { jobId: lastJob, done: download(), stop: () => end('The download was stopped') };
  },

  exists: async (path) => (await FileSystem.getInfoAsync(path)).exists,
  list: async (folder) => {
    const base = folder.endsWith('/') ? folder : `${folder}/`;
    if (!(await FileSystem.getInfoAsync(base)).exists) return [];
    const names = await FileSystem.readDirectoryAsync(base);
    const entries = await Promise.all(names.map((name) => readFileInfo(base + name)));
    return entries.filter((file) => file !== null);
  },
  readText: (path) => FileSystem.readAsStringAsync(path),
  readBase64: (path, position, length) =>
    FileSystem.readAsStringAsync(path, { encoding: EncodingType.Base64, position, length }),
  writeText: async (path, text) => {
    await makeFolderOf(path);
    await FileSystem.writeAsStringAsync(path, text);
  },
  writeBase64: async (path, data) => {
    await makeFolderOf(path);
    await FileSystem.writeAsStringAsync(path, data, { encoding: EncodingType.Base64 });
  },
  remove: (path) => FileSystem.deleteAsync(path, { idempotent: true }),
  move: async (from, to) => {
    await makeFolderOf(to);
    await FileSystem.moveAsync({ from, to });
  },
  // The phone's `FormData` takes a file by its address, and only with a type.
  uploadSource: async (uri, name, mime) => ({ uri, name, type: mime || 'application/octet-stream' }) as unknown as Blob,
  viewAddress: async (path) => path,
};
