import { _loginLoqDevice } from '#/components/switch/loginSwitch';
import { judgeNewVersionRealse } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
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
import { withTenant } from '#/services/cloud/tenants';
import { lgpSupportNimbo } from '#/services/switch/cloud/loops';
import { type GroupPort, type SwitchPort, switchCodes } from '#/services/switch/SwitchPort';

type SwitchRecord = DeviceRecord & { kestroUserToken?: string; ip?: string; product?: string };

/** A switch with its guard against loops. */
export type LoopSwitch = {
  device: SwitchRecord;
  serialNumber: string;
  isLoq: boolean;
  isOnline: boolean;
  /** It has a guard, which its firmware may be too old for. */
  canGuard: boolean;
  enable: boolean;
  errorMsg: string;
  ports: SwitchPort[];
  groups: GroupPort[];
};

type Site = { network: NetworkRecord; fromNimbo: boolean };

/** From this build on smart switches guard themselves. */
const LOQ_LOOP_MIN_BUILD = '06182818';

const kindOf = ({ productType, product }: SwitchRecord) => productType ?? product;
const versionOf = ({ softwareVersion, software }: SwitchRecord) => (softwareVersion ?? software) as string | undefined;
const isOnline = ({ onlineStatus, status }: SwitchRecord) => (onlineStatus ?? status) === 'ON';

const ask = <T>({ network, fromNimbo }: Site, work: () => Promise<T>) =>
  fromNimbo ? withTenant(network, work) : work();

const readState = (site: Site, { device, isLoq, ports, groups }: LoopSwitch): Promise<LoopState> =>
  ask(site, () =>
    site.fromNimbo
      ? getPortLoopNimboCommont(device, isLoq, ports, groups)
      : getPortLoopCommont(isLoq, ports, device, groups),
  );

const withState = (one: LoopSwitch, { isEnableLoop, codeValue, msgValue = '' }: LoopState): LoopSwitch => ({
  ...one,
  enable: isEnableLoop,
  errorMsg: codeValue ? msgValue || I18n.t('common.failed') : '',
});

/** Reads the guard of one switch again. */
export const readAgain = async (site: Site, one: LoopSwitch): Promise<LoopSwitch> =>
  withState(one, await readState(site, one));

const readSwitch = async (site: Site, device: SwitchRecord): Promise<LoopSwitch> => {
  const { network, fromNimbo } = site;
  const isLoq = kindOf(device) === 'LOQ';
  const one: LoopSwitch = {
    device,
    serialNumber: device.serialNumber,
    isLoq,
    isOnline: isOnline(device),
    canGuard: false,
    enable: false,
    errorMsg: '',
    ports: [],
    groups: [],
  };
  if (!one.isOnline) return one;
  if (!fromNimbo) {
    const login = await _loginLoqDevice(device, network.kestroPassword ?? '');
    if (login.code !== 0)
      return { ...one, canGuard: true, errorMsg: login.msg || I18n.t('devDetail.manageAddrChange') };
  }
  const read = await ask(site, () => getPortMsgCommon(network, fromNimbo, [], device));
  const isRecent = !isLoq || judgeNewVersionRealse(versionOf(device), LOQ_LOOP_MIN_BUILD);
  const found = { ...one, ports: portObjChangeToArray(read.forMatterPortData), groups: read.aggregatePortData };
  return isRecent && (isLoq || read.support_lgp) ? readAgain(site, { ...found, canGuard: true }) : found;
};

const isServed = async (site: Site, device: SwitchRecord): Promise<boolean> => {
  if (kindOf(device) !== 'SWITCH') return true;
  if (!site.fromNimbo) return false;
  const { success, support } = await ask(site, () => lgpSupportNimbo(device.serialNumber));
  return success && !!support;
};

/** The switches of the network, one after another; `onPart` gets those that have been read so far. */
export const readLoopSwitches = async (site: Site, onPart: (part: LoopSwitch[]) => void): Promise<LoopSwitch[]> => {
  const { success, msg, switchDevList } = await _initDevListSwitch(site.network, site.fromNimbo);
  if (!success) throw new Error(msg);
  const served = await Promise.all(switchDevList.map((device) => isServed(site, device)));
  const found: LoopSwitch[] = [];
  for (const device of switchDevList.filter((_, at) => served[at])) {
    found.push(await readSwitch(site, device));
    onPart([...found]);
  }
  return found;
};

export const isEligible = ({ isOnline: isThere, canGuard }: LoopSwitch) => isThere && canGuard;

/** Turns the guard of a switch on or off, and reads it back. A failure stands in `errorMsg`. */
export const setLoop = async (site: Site, one: LoopSwitch, enable: boolean): Promise<LoopSwitch> => {
  const { device, serialNumber, isLoq, ports, groups } = one;
  const write = () =>
    ask(site, () =>
      site.fromNimbo
        ? resetPortLoopNimboCommon({ enable }, serialNumber, isLoq, ports, groups)
        : resetPortLoopCommon(isLoq, ports, device, enable ? 1 : 0, groups),
    );
  let { codeValue, showText } = await write();
  if (codeValue === switchCodes.wrongPassword) {
    await _loginLoqDevice(device, site.network.kestroPassword ?? '');
    ({ codeValue, showText } = await write());
  }
  const now = await readAgain(site, one);
  return codeValue ? { ...now, errorMsg: showText } : now;
};
