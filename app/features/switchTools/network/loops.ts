import { _loginLoqDevice } from '#/components/switch/loginSwitch';
import { Canceled } from '#/core/Canceled';
import { judgeNewVersionRealse } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { _initDevListSwitch } from '#/model/switch/initDevListSwitch';
import {
  getPortLoopCommont,
  getPortLoopNimboCommont,
  type LoopState,
  resetPortLoopCommon,
  resetPortLoopNimboCommon,
} from '#/model/switch/loopGuard';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { getPortMsgCommon } from '#/model/switch/readPorts';
import { lgpSupportNimbo } from '#/services/switch/cloud/loops';
import { type GroupPort, type SwitchPort, switchCodes } from '#/services/switch/SwitchPort';
import { ask, isOnline, kindOf, type ListedSwitch, type Site, versionOf } from './listedSwitch';

/** A switch with its guard against loops. */
export type LoopSwitch = {
  device: ListedSwitch;
  serialNumber: string;
  isLoq: boolean;
  isOnline: boolean;
  /** It has a guard, which its firmware may be too old for. */
  canGuard: boolean;
  enable: boolean;
  /** Its state isn't known: `errorMsg` says why. */
  isUnread: boolean;
  errorMsg: string;
  ports: SwitchPort[];
  groups: GroupPort[];
};

/** From this build on smart switches guard themselves. */
const LOQ_LOOP_MIN_BUILD = '06182818';

const readState = (site: Site, { device, isLoq, ports, groups }: LoopSwitch): Promise<LoopState> =>
  ask(site, () =>
    site.fromNimbo
      ? getPortLoopNimboCommont(device, isLoq, ports, groups)
      : getPortLoopCommont(isLoq, ports, device, groups),
  );

const withState = (one: LoopSwitch, { isEnableLoop, codeValue, msgValue = '' }: LoopState): LoopSwitch => ({
  ...one,
  enable: isEnableLoop,
  isUnread: !!codeValue,
  errorMsg: codeValue ? msgValue || I18n.t('common.failed') : '',
});

const wordsOf = (error: Error) => (error instanceof Canceled ? I18n.t('NetDevLoopSwitch.noPassword') : error.message);

const logIn = async ({ network }: Site, device: ListedSwitch) => {
  const { code, msg } = await _loginLoqDevice(device, network);
  if (code !== 0) throw new Error(msg || I18n.t('devDetail.manageAddrChange'));
};

/** Logs in on site, and reads the ports and the guard of one switch. */
const look = async (site: Site, one: LoopSwitch): Promise<LoopSwitch> => {
  const { network, fromNimbo } = site;
  const { device, isLoq } = one;
  if (isLoq && !judgeNewVersionRealse(versionOf(device), LOQ_LOOP_MIN_BUILD)) return one;
  if (!fromNimbo) await logIn(site, device);
  const read = await getPortMsgCommon(network, fromNimbo, [], device);
  const ports = portObjChangeToArray(read.forMatterPortData);
  const isUnread = !ports.length || read.support_lgp === undefined;
  if (!isLoq && isUnread) throw new Error(I18n.t('NetDevDhcpSnooping.getInfoFail'));
  const found = { ...one, ports, groups: read.aggregatePortData, canGuard: isLoq || !!read.support_lgp };
  return found.canGuard ? withState(found, await readState(site, found)) : found;
};

/** Reads one switch. Never fails: why it could not be read stands in `errorMsg`. */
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
    ports: [],
    groups: [],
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
  const { success, support } = await ask(site, () => lgpSupportNimbo(device.serialNumber));
  return success && !!support;
};

/** The switches of the network that may have a guard. */
export const findLoopSwitches = async (site: Site): Promise<ListedSwitch[]> => {
  const { success, msg, switchDevList } = await _initDevListSwitch(site.network, site.fromNimbo);
  if (!success) throw new Error(msg);
  const served = await Promise.all(switchDevList.map((device) => isServed(site, device)));
  return switchDevList.filter((_, at) => served[at]);
};

/** What has been read of it can be changed. */
export const isEligible = ({ isOnline: isThere, canGuard, isUnread }: LoopSwitch) => isThere && canGuard && !isUnread;

const write = (site: Site, { device, serialNumber, isLoq, ports, groups }: LoopSwitch, enable: boolean) =>
  ask(site, () =>
    site.fromNimbo
      ? resetPortLoopNimboCommon({ enable }, serialNumber, isLoq, ports, groups)
      : resetPortLoopCommon(isLoq, ports, device, enable ? 1 : 0, groups),
  );

/** Turns the guard of a switch on or off, and reads it back. Never fails: what went wrong stands in `errorMsg`. */
export const setLoop = async (site: Site, one: LoopSwitch, enable: boolean): Promise<LoopSwitch> => {
  try {
    let { codeValue, showText } = await write(site, one, enable);
    if (codeValue === switchCodes.wrongPassword && !site.fromNimbo) {
      await logIn(site, one.device);
      ({ codeValue, showText } = await write(site, one, enable));
    }
    const now = withState(one, await readState(site, one));
    return codeValue ? { ...now, errorMsg: showText } : now;
  } catch (error) {
    return { ...one, errorMsg: wordsOf(error as Error) };
  }
};
