import { _loginLoqDevice, Canceled } from '#/components/switch/loginSwitch';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { type ServiceResult, switchCodes } from '#/services/switch/SwitchPort';

/** The switch that a tool works on. */
export type SwitchInUse = Pick<
  SwitchScreenParams,
  'network' | 'item' | 'fromNimbo' | 'isLoq' | 'isFep' | 'productType'
>;

/** What the analytics events of a tool name. */
export const contextOf = ({ network, item, fromNimbo, isLoq, isFep, productType }: SwitchInUse) => ({
  network,
  item,
  fromNimbo,
  isLoq,
  isFep,
  productType,
});

/** One exchange with the switch itself. A login that has ended meanwhile is renewed. */
export const askSwitch = async <Reply extends Pick<ServiceResult, 'code'>>(
  { network, item }: Pick<SwitchInUse, 'network' | 'item'>,
  ask: (ip: string, login: string) => Promise<Reply>,
): Promise<Reply> => {
  const { ip = '', kestroUserToken = '' } = item;
  const reply = await ask(ip, kestroUserToken);
  // A password that can't be read now would count as a wrong one.
  if (reply.code !== switchCodes.wrongPassword || !network.kestroPassword) return reply;
  try {
    const { kestroUserToken: renewed } = await _loginLoqDevice(item, network.kestroPassword);
    return renewed ? await ask(ip, renewed) : reply;
  } catch (error) {
    if (error instanceof Canceled) return reply;
    throw error;
  }
};
