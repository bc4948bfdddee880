import { isPrivateAddress } from '#/core/privateAddress';
import { overWifi } from '../wifi/overWifi';
import { exchange, separateCookies } from './exchange';
import type { Send } from './types';

export type { HttpReply, HttpRequest } from './types';

/** The phone's own network stack keeps the cookies. */
export const send: Send = async (request) => {
  const isInRoom = isPrivateAddress(new URL(request.url).hostname);
  const reply = await (isInRoom ? overWifi(() => exchange(request)) : exchange(request));
  const cookies = reply.headers['set-cookie'];
  if (cookies) reply.headers['set-cookie'] = separateCookies(cookies);
  return reply;
};
