import { isPrivateAddress } from '#/core/privateAddress';
import { settings } from '#/core/settings';
import { phoneId, roomAddress } from '../simulatedPhone';
import { exchange, separateCookies } from './exchange';
import type { HttpReply, HttpRequest, Send } from './types';

export type { HttpReply, HttpRequest } from './types';

/** The same as the HTTP client sends. */
const ACCEPT_HEADER = { accept: 'application/json, text/plain, */*' };

/** `fetch` is faster than the HTTP client for long answers, but doesn't report the progress of an upload. */
const sendByFetch = async ({ url, method, headers, data, signal }: HttpRequest): Promise<HttpReply> => {
  const body = method === 'GET' ? undefined : (data as RequestInit['body']);
  const reply = await fetch(url, { method, headers: { ...ACCEPT_HEADER, ...headers }, signal, body });
  return { status: reply.status, headers: Object.fromEntries(reply.headers), text: await reply.text() };
};

/** The cookies of each device. */
const jars = new Map<string, Map<string, string>>();

const cookiesOf = (host: string) => {
  const jar = jars.get(host) ?? new Map<string, string>();
  jars.set(host, jar);
  return jar;
};

/**
 * Sends an HTTP request from a browser. A browser can't reach the simulated devices, and hides cookies and login
 * challenges from the page. Requests to private addresses therefore go to the simulator, which has a path for each
 * device and other names for these headers.
 */
export const send: Send = async (request) => {
  const url = new URL(request.url);
  // `room` is the simulator's own address, which may be private, too.
  if (!isPrivateAddress(url.hostname) || url.origin === settings.endpoints.room) {
    return request.onUploadProgress ? exchange(request) : sendByFetch(request);
  }

  const jar = cookiesOf(url.host);
  const headers: Record<string, string> = { ...request.headers, 'x-phone': phoneId() };
  if (jar.size) headers['x-cookie'] = [...jar].map(([name, value]) => `${name}=${value}`).join('; ');
  const reply = await exchange({ ...request, headers, url: roomAddress(url) });
  const joinedCookies = reply.headers['x-set-cookie'];
  if (joinedCookies) {
    const cookies = separateCookies(joinedCookies);
    for (const cookie of cookies) {
      const [, name, value] = /^\s*([^=;]+)=([^;]*)/.exec(cookie) ?? [];
      if (name) jar.set(name, value ?? '');
    }
    reply.headers['set-cookie'] = cookies;
  }
  if (reply.headers['x-www-authenticate']) reply.headers['www-authenticate'] = reply.headers['x-www-authenticate'];
  return reply;
};
