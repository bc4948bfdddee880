import { isPrivateAddress } from '#/core/privateAddress';
import { overInternet, overWifi } from '../wifi/overWifi';
import { exchange, separateCookies } from './exchange';
import type { Send } from './types';

export type { HttpReply, HttpRequest } from './types';

/** The phone's own network stack keeps the cookies. */
export const send: Send = async (request) => {
  const over = isPrivateAddress(new URL(request.url).hostname) ? overWifi : overInternet;
  const reply = await over(() => exchange(request));
  const cookies = reply.headers['set-cookie'];
  if (cookies) reply.headers['set-cookie'] = separateCookies(cookies);
  return reply;
};
