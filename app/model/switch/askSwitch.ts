import { Canceled } from '#/core/changes/Canceled';
import { I18n } from '#/core/text/I18n';
import { type ServiceResult, switchCodes } from '#/services/switch/SwitchPort';
import { _loginLoqDevice } from './loginSwitch';
import type { SwitchTarget } from './SwitchTarget';

export type AskSwitch<Reply> = (ip: string, login: string) => Promise<Reply>;

const notLoggedIn = () => ({ code: switchCodes.wrongPassword, msg: I18n.t('utils.wrongPwd'), success: false });

/** Asks the switch itself. Renews a login that has ended, and never repeats one that was refused. */
export const askSwitch = async <Reply extends Pick<ServiceResult, 'code'>>(
  { network, item }: Pick<SwitchTarget, 'network' | 'item'>,
  ask: AskSwitch<Reply>,
): Promise<Reply> => {
  const { ip = '', kestroUserToken } = item;
  const reply = kestroUserToken ? await ask(ip, kestroUserToken) : (notLoggedIn() as unknown as Reply);
  if (reply.code !== switchCodes.wrongPassword) return reply;
  // Another request may have renewed it by now.
  if (item.kestroUserToken === kestroUserToken) item.kestroUserToken = undefined;
  try {
    const { kestroUserToken: renewed, code, msg } = await _loginLoqDevice(item, network);
    return renewed ? await ask(ip, renewed) : { ...reply, code, msg };
  } catch (error) {
    if (error instanceof Canceled) return reply;
    throw error;
  }
};
