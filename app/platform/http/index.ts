import { exchange } from './exchange';
import type { Send } from './types';

export type { HttpReply, HttpRequest } from './types';

/** The phone's own network stack keeps the cookies. */
export const send: Send = async (request) => {
  const reply = await exchange(request);
  const cookies = reply.headers['set-cookie'];
  if (typeof cookies === 'string') reply.headers['set-cookie'] = cookies.split(/,(?=[^;,]+=)/);
  return reply;
};
