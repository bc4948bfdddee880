import type { AxiosProgressEvent } from 'axios';

export type HttpRequest = {
  url: string;
  method: string;
  headers: Record<string, string>;
  data?: unknown;
  signal?: AbortSignal;
  onUploadProgress?: (event: AxiosProgressEvent) => void;
};

export type HttpReply = {
  status: number;
  /** Lower-case names; `set-cookie` is a list. */
  headers: Record<string, string | string[]>;
  /** As it came, not parsed. */
  text: string;
};

/** Resolves for every HTTP status. Rejects if no answer comes. */
export type Send = (request: HttpRequest) => Promise<HttpReply>;
