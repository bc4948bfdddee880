import { _loginLoqDevice } from '#/model/switch/loginSwitch';
import type { LoqReply } from '#/services/switch/loq/loqPages';
import { switchCodes } from '#/services/switch/SwitchPort';
import type { DevicePage } from './devicePage';

/**
 * Runs a command at a smart switch on site. If its session has ended, signs in again and repeats the command once. If
 * the login fails, returns the reason.
 */
export const atSmartSwitch = async (
  { network, item }: Pick<DevicePage, 'network' | 'item'>,
  work: (address: string, token: string) => Promise<LoqReply>,
): Promise<LoqReply> => {
  const device = Object.assign(item, { ip: item.ip ?? item.localIp });
  const runOnce = () => work(device.ip ?? '', item.kestroUserToken ?? '');
  const reply = item.kestroUserToken ? await runOnce() : undefined;
  if (reply && reply.code !== switchCodes.wrongPassword) return reply;
  const { code, msg } = await _loginLoqDevice(device, network);
  return code === 0 ? runOnce() : { code, msg };
};
