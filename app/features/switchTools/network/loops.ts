import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { judgeNewVersionRealse } from '#/core/helpers/version';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import { _loginLoqDevice } from '#/model/switch/loginSwitch';
import { isGuarding, setGuarding } from '#/model/switch/loopGuard';
import { lgpSupportNimbo } from '#/services/switch/cloud/loops';
import { isOnline, kindOf, type ListedSwitch, targetOf, versionOf } from './listedSwitch';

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

const reasonFor = (error: Error) => (error instanceof Canceled ? I18n.t('NetDevLoopSwitch.noPassword') : error.message);

/**
 * Reads whether a switch prevents loops, and returns it with that. Returns it unchanged if its firmware is too old. On
 * site, signs in to it first.
 */
const readGuarding = async (target: NetworkTarget, loopSwitch: LoopSwitch): Promise<LoopSwitch> => {
  const { device, isLoq } = loopSwitch;
  const isTooOld = isLoq && !judgeNewVersionRealse(versionOf(device), LOQ_LOOP_MIN_BUILD);
  if (isTooOld) return loopSwitch;
  if (!target.fromNimbo) {
    const { code, msg } = await _loginLoqDevice(device, target.network);
    if (code !== 0) throw new Error(msg || I18n.t('devDetail.manageAddrChange'));
  }
  const enable = await isGuarding(targetOf(target, device));
  return { ...loopSwitch, canGuard: enable !== undefined, enable: !!enable };
};

/**
 * Reads whether a switch prevents loops. Never throws: if it can't be read, `isUnread` is set and `errorMsg` says why.
 * A switch that is offline isn't asked.
 */
export const readSwitch = async (target: NetworkTarget, device: ListedSwitch): Promise<LoopSwitch> => {
  const unreadSwitch: LoopSwitch = {
    device,
    serialNumber: device.serialNumber,
    // A smart switch.
    isLoq: kindOf(device) === 'LOQ',
    isOnline: isOnline(device),
    canGuard: false,
    isUnread: false,
    enable: false,
    errorMsg: '',
  };
  if (!unreadSwitch.isOnline) return unreadSwitch;
  try {
    return await readGuarding(target, unreadSwitch);
  } catch (error) {
    return { ...unreadSwitch, canGuard: true, isUnread: true, errorMsg: reasonFor(error as Error) };
  }
};

/**
 * Returns whether a switch may support loop prevention. Smart and older managed ones do. Of the others ("SWITCH"), only
 * some new models do, and only through the cloud, which knows them.
 */
const maySupportIt = async (target: NetworkTarget, device: ListedSwitch): Promise<boolean> => {
  if (kindOf(device) !== 'SWITCH') return true;
  const isNewGeneration = deviceTypeList.SWITCH.some((model) => model === plainModel(device.productClass ?? ''));
  if (!target.fromNimbo || !isNewGeneration) return false;
  const reply = await atCloud(target.network, () => lgpSupportNimbo(device.serialNumber)).catch(() => undefined);
  return !!reply?.support;
};

/** Returns the switches of the network that may support loop prevention. */
export const findLoopSwitches = async (target: NetworkTarget): Promise<ListedSwitch[]> => {
  const { success, msg, switchDevList } = await _initDevListSwitch(target.network, target.fromNimbo);
  if (!success) throw new Error(msg);
  const areSupported = await Promise.all(switchDevList.map((device) => maySupportIt(target, device)));
  return switchDevList.filter((_, index) => areSupported[index]);
};

/** Whether loop prevention can be changed. */
export const isEligible = (loopSwitch: LoopSwitch) =>
  loopSwitch.isOnline && loopSwitch.canGuard && !loopSwitch.isUnread;

/**
 * Turns loop prevention on or off at a switch, and returns the switch as it is then. Never throws: after a failure,
 * `errorMsg` says why, and `isUnread` is set if no answer came.
 */
export const setLoop = async (target: NetworkTarget, loopSwitch: LoopSwitch, enable: boolean): Promise<LoopSwitch> => {
  try {
    await setGuarding(targetOf(target, loopSwitch.device), enable);
    return { ...loopSwitch, enable, errorMsg: '' };
  } catch (error) {
    return { ...loopSwitch, isUnread: error instanceof Unanswered, errorMsg: reasonFor(error as Error) };
  }
};
