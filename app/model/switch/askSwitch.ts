import { Canceled } from '#/core/changes/Canceled';
import { I18n } from '#/core/text/I18n';
import { type ServiceResult, switchCodes } from '#/services/switch/SwitchPort';
import { _loginLoqDevice } from './loginSwitch';
import type { SwitchTarget } from './SwitchTarget';

export type SwitchRequest<Reply> = (ip: string, login: string) => Promise<Reply>;

const notLoggedIn = () => ({ code: switchCodes.wrongPassword, msg: I18n.t('utils.wrongPwd'), success: false });

/**
 * Sends a request to a switch on site. If its session has ended, signs in again and repeats the request once. That may
 * ask the user for the password. If he gives none, returns the refusal.
 */
export const askSwitch = async <Reply extends Pick<ServiceResult, 'code'>>(
  { network, item }: Pick<SwitchTarget, 'network' | 'item'>,
  request: SwitchRequest<Reply>,
): Promise<Reply> => {
  const { ip = '', kestroUserToken } = item;
  const reply = kestroUserToken ? await request(ip, kestroUserToken) : (notLoggedIn() as unknown as Reply);
  if (reply.code !== switchCodes.wrongPassword) return reply;
  // Another request may have renewed it by now.
  if (item.kestroUserToken === kestroUserToken) item.kestroUserToken = undefined;
  try {
    const { kestroUserToken: newToken, code, msg } = await _loginLoqDevice(item, network);
    return newToken ? await request(ip, newToken) : { ...reply, code, msg };
  } catch (error) {
    if (error instanceof Canceled) return reply;
    throw error;
  }
};
