export type StoredFile = { name: string; path: string; size: number; modified: number };

export type DownloadRequest = {
  url: string;
  path: string;
  headers?: Record<string, string>;
  /** Longest wait between two pieces, in milliseconds. */
  readTimeout?: number;
  /** `total` is 0 if the server doesn't send it. */
  onProgress?: (received: number, total: number) => void;
  /** Percent between two reports of progress. */
  progressStep?: number;
};

export type Download = {
  jobId: number;
  /** Also resolves for error replies: check the status. Rejects if nothing came in time, or after `stop`. */
  done: Promise<{ statusCode: number; size: number }>;
  /** Ends the download and deletes what has arrived. */
  stop(): void;
};

/** Paths are file addresses below `documentFolder` or `cacheFolder`, or come from pickers and captures. */
export type Files = {
  documentFolder: string;
  cacheFolder: string;
  download(request: DownloadRequest): Download;
  exists(path: string): Promise<boolean>;
  /** The files that lie directly in the folder; none when there is no such folder. */
  list(folder: string): Promise<StoredFile[]>;
  readText(path: string): Promise<string>;
  /** The whole file, or `length` bytes of it. */
  readBase64(path: string, from?: number, length?: number): Promise<string>;
  writeText(path: string, text: string): Promise<void>;
  writeBase64(path: string, data: string): Promise<void>;
  /** Removes a file, or a folder with all its files. Does nothing if it doesn't exist. */
  remove(path: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  /** The file as a part for `FormData.append`. */
  uploadSource(path: string, name: string, mime?: string): Promise<Blob>;
  /** An address under which pictures and pages can show the file. */
  viewAddress(path: string): Promise<string>;
};
