import { _loginLoqDevice } from '#/model/switch/loginSwitch';
import type { LoqReply } from '#/services/switch/loq/loqPages';
import { switchCodes } from '#/services/switch/SwitchPort';
import type { DevicePage } from './devicePage';

/** Like `atRouter`, for a smart switch on site. If the login fails, returns the reason. */
export const atSmartSwitch = async (
  { network, item }: Pick<DevicePage, 'network' | 'item'>,
  work: (address: string, token: string) => Promise<LoqReply>,
): Promise<LoqReply> => {
  const device = Object.assign(item, { ip: item.ip ?? item.localIp });
  const once = () => work(device.ip ?? '', item.kestroUserToken ?? '');
  const reply = item.kestroUserToken ? await once() : undefined;
  if (reply && reply.code !== switchCodes.wrongPassword) return reply;
  const { code, msg } = await _loginLoqDevice(device, network);
  return code === 0 ? once() : { code, msg };
};
