import axios from 'axios';
import type { HttpReply, HttpRequest } from './types';

/** For requests that the caller can abort. Without a timeout, an iPhone would end them after a minute without data. */
const NO_TIMEOUT_MS = 2 ** 31 - 1;
const DEFAULT_TIMEOUT_MS = 60000;

/** Sends a request with the HTTP client. Returns the text of the reply unparsed. */
export const exchange = async (request: HttpRequest): Promise<HttpReply> => {
  const reply = await axios.request<string>({
    ...request,
    timeout: request.signal ? NO_TIMEOUT_MS : DEFAULT_TIMEOUT_MS,
    responseType: 'text',
    transformResponse: (text) => text,
    transformRequest: (data) => data,
    validateStatus: () => true,
  });
  const headers: HttpReply['headers'] = {};
  for (const [name, value] of Object.entries(reply.headers)) {
    if (value !== undefined && value !== null) headers[name.toLowerCase()] = Array.isArray(value) ? value : `${value}`;
  }
  return { status: reply.status, headers, text: reply.data ?? '' };
};

/** Separates cookies that phones and the simulator have joined with commas. Their dates contain commas, too. */
export const separateCookies = (cookies: string | string[]): string[] =>
  [cookies].flat().flatMap((text) => text.split(/,\s*(?=[^;,]+=)/));
