import { isPrivateAddress } from '#/core/privateAddress';
import { onceAllowed } from '../onceAllowed';
import { overInternet, overWifi } from '../wifi/overWifi';
import { exchange, separateCookies } from './exchange';
import type { Send } from './types';

export type { HttpReply, HttpRequest } from './types';

/** The phone's own network stack keeps the cookies. */
export const send: Send = async (request) => {
  const isOnSite = isPrivateAddress(new URL(request.url).hostname);
  // Sent again, the request has no `signal`: its time has run out while the user answered the phone's question.
  const sendOnSite = (isAgain: boolean) =>
    overWifi(() => exchange(isAgain ? { ...request, signal: undefined } : request));
  const reply = await (isOnSite ? onceAllowed(sendOnSite) : overInternet(() => exchange(request)));
  const cookies = reply.headers['set-cookie'];
  if (cookies) reply.headers['set-cookie'] = separateCookies(cookies);
  return reply;
};
