import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { judgeNewVersionRealse } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import { _loginLoqDevice } from '#/model/switch/loginSwitch';
import { isGuarding, setGuarding } from '#/model/switch/loopGuard';
import { lgpSupportNimbo } from '#/services/switch/cloud/loops';
import { isOnline, kindOf, type ListedSwitch, type Site, targetOf, versionOf } from './listedSwitch';

/** A switch with its loop prevention. */
export type LoopSwitch = {
  device: ListedSwitch;
  serialNumber: string;
  isLoq: boolean;
  isOnline: boolean;
  /** False if its firmware is too old for loop prevention. */
  canGuard: boolean;
  enable: boolean;
  /** Its state isn't known: `errorMsg` says why. */
  isUnread: boolean;
  errorMsg: string;
};

/** From this build on, smart switches can prevent loops. */
const LOQ_LOOP_MIN_BUILD = '06182818';

const wordsOf = (error: Error) => (error instanceof Canceled ? I18n.t('NetDevLoopSwitch.noPassword') : error.message);

/** Reads whether a switch prevents loops. On site, signs in to it first. */
const look = async (site: Site, one: LoopSwitch): Promise<LoopSwitch> => {
  const { device, isLoq } = one;
  if (isLoq && !judgeNewVersionRealse(versionOf(device), LOQ_LOOP_MIN_BUILD)) return one;
  if (!site.fromNimbo) {
    const { code, msg } = await _loginLoqDevice(device, site.network);
    if (code !== 0) throw new Error(msg || I18n.t('devDetail.manageAddrChange'));
  }
  const enable = await isGuarding(targetOf(site, device));
  return { ...one, canGuard: enable !== undefined, enable: !!enable };
};

/** Reads one switch. Never throws: after a failure, `errorMsg` says why. */
export const readSwitch = async (site: Site, device: ListedSwitch): Promise<LoopSwitch> => {
  const one: LoopSwitch = {
    device,
    serialNumber: device.serialNumber,
    isLoq: kindOf(device) === 'LOQ',
    isOnline: isOnline(device),
    canGuard: false,
    isUnread: false,
    enable: false,
    errorMsg: '',
  };
  if (!one.isOnline) return one;
  return look(site, one).catch((error: Error) => ({
    ...one,
    canGuard: true,
    isUnread: true,
    errorMsg: wordsOf(error),
  }));
};

const isServed = async (site: Site, device: ListedSwitch): Promise<boolean> => {
  if (kindOf(device) !== 'SWITCH') return true;
  if (!site.fromNimbo) return false;
  const reply = await atCloud(site.network, () => lgpSupportNimbo(device.serialNumber)).catch(() => undefined);
  return !!reply?.support;
};

/** Returns the switches of the network that may support loop prevention. */
export const findLoopSwitches = async (site: Site): Promise<ListedSwitch[]> => {
  const { success, msg, switchDevList } = await _initDevListSwitch(site.network, site.fromNimbo);
  if (!success) throw new Error(msg);
  const served = await Promise.all(switchDevList.map((device) => isServed(site, device)));
  return switchDevList.filter((_, at) => served[at]);
};

/** Whether loop prevention can be changed. */
export const isEligible = ({ isOnline: isThere, canGuard, isUnread }: LoopSwitch) => isThere && canGuard && !isUnread;

/** Turns loop prevention on or off. Never throws: after a failure, `errorMsg` says why. */
export const setLoop = async (site: Site, one: LoopSwitch, enable: boolean): Promise<LoopSwitch> => {
  try {
    await setGuarding(targetOf(site, one.device), enable);
    return { ...one, enable, errorMsg: '' };
  } catch (error) {
    return { ...one, isUnread: error instanceof Unanswered, errorMsg: wordsOf(error as Error) };
  }
};
