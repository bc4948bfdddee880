/*
 * Sends a request to the switch with the login from `item`, and if the switch refuses that login,
 * logs in again and repeats the request once.
 */
import { Canceled } from '#/core/Canceled';
import { type ServiceResult, switchCodes } from '#/services/switch/SwitchPort';
import { _loginLoqDevice } from './loginSwitch';
import type { SwitchScreenParams } from './switchPage';

/** One exchange with the switch itself. A login that has ended meanwhile is renewed. */
export const askSwitch = async <Reply extends Pick<ServiceResult, 'code'>>(
  { network, item }: Pick<SwitchScreenParams, 'network' | 'item'>,
  ask: (ip: string, login: string) => Promise<Reply>,
): Promise<Reply> => {
  const { ip = '', kestroUserToken = '' } = item;
  const reply = await ask(ip, kestroUserToken);
  if (reply.code !== switchCodes.wrongPassword) return reply;
  try {
    const { kestroUserToken: renewed, code, msg } = await _loginLoqDevice(item, network);
    // The second reply is final, even if it is another refusal. Without a new login, the first
    // reply goes back with the login's `code` and `msg`.
    return renewed ? await ask(ip, renewed) : { ...reply, code, msg };
  } catch (error) {
    if (error instanceof Canceled) return reply;
    throw error;
  }
};
