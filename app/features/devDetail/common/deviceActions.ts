import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { Run } from '#/core/useRun';
import { getCommonType, isKumaKov } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDeviceInfo, getDevicesList } from '#/model/devices/getDevicesList';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { inGroup } from '#/model/settings/inGroup';
import { rebootSpecifiedDevice } from '#/services/cloud/deviceCare';
import { setDevName } from '#/services/cloud/deviceClients';
import { _deleteDevFromNimbo } from '#/services/cloud/devices';
import { isRefusal, sessionEnded } from '#/services/device/DeviceError';
import { kestroSetDevName } from '#/services/device/deviceName';
import { kovGetHostName, kovReboot, kovSetHostName } from '#/services/device/kov/system';
import { kestroDeleteDevice } from '#/services/device/leaveNetwork';
import { kestroRebootNet } from '#/services/device/restart';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { loqReboot, loqSetHostName } from '#/services/switch/loq/loqCare';
import { switchCodes } from '#/services/switch/SwitchPort';
import type { Feed } from '../switch/findFeed';
import { cutPower } from '../switch/portActions';
import { switchInUse, trackSwitch } from '../switch/switchInUse';
import { atRouter, demand } from './access';
import { atSmartSwitch } from './atSmartSwitch';
import type { DevicePage } from './devicePage';
import { readDevice } from './useDevice';

// What can be done with every device, through the cloud or on site. All fail with a text for the user.

/** A device of a network, and the road to it. */
export type Target = Pick<DevicePage, 'network' | 'fromNimbo' | 'item'>;

const isRouter = ({ item }: Target) => isKumaKov(item.productClass, item.softwareVersion);

/** Smart switches take no orders from the network's main device. */
const isSmartSwitch = ({ item }: Target) => item.productType === 'LOQ';

/** By what hangs on it: a home router behind another one only has clients of its own. */
export const roleOf = ({ productType, devMode }: DeviceRecord) =>
  devMode?.endsWith('Bridge') ? 'AP' : getCommonType(productType);

export const isSwitch = ({ item }: Target) => getCommonType(item.productType) === 'SWITCH';

/** Smart switches have one record for all that is done with them, managed ones one for each act. */
export const trackSwitchCare = (target: Target, act: string, managed: typeof eventRecords.evSetFep) => {
  const device = switchInUse(target);
  trackSwitch(device, I18n.t(act), device.isLoq ? undefined : managed);
};

const NO_ANSWER = 1005;
/** What is said of a switch that gives no answer. */
const SILENT: number[] = [switchCodes.unreachable, switchCodes.silent];

/** Lists that were read before show the device as it was. */
const forgetList = () => store.dispatch(appActions.clearCloudDeviceList());

const sendName = async (target: Target, name: string): Promise<void> => {
  const { network, fromNimbo, item } = target;
  const { serialNumber } = item;
  if (fromNimbo) {
    const { success, msg } = await inGroup(network, (groupId) => setDevName(serialNumber, groupId, name));
    if (!success) throw new Error(msg || I18n.t('common.unknownError'));
  } else if (isSmartSwitch(target)) {
    demand(await atSmartSwitch(target, (address, token) => loqSetHostName(address, token, name)));
  } else if (isRouter(target)) {
    demand(await atRouter(target, (address, sid) => kovSetHostName(address, sid, name)));
  } else {
    await atMainDevice(network, (_, sid) => kestroSetDevName(sid, { sn: [serialNumber], name }));
  }
};

export const renameDevice = async (target: Target, name: string): Promise<void> => {
  try {
    await sendName(target, name);
  } catch (error) {
    // Only the answer may have been lost.
    const device = await readDevice(target).catch(() => undefined);
    if (device?.aliasName !== name) throw error;
  }
  forgetList();
};

/** Whether the device has confirmed it: one that restarts at once gives no answer; one that refuses does. */
const rebootOnSite = async (target: Target): Promise<boolean> => {
  const { network, item } = target;
  if (isSmartSwitch(target)) {
    const reply = await atSmartSwitch(target, loqReboot);
    if (SILENT.includes(reply.code)) return false;
    demand(reply);
    return true;
  }
  if (isRouter(target)) {
    const reply = await atRouter(target, kovReboot);
    if (reply.code === NO_ANSWER) return false;
    demand(reply);
    return true;
  }
  try {
    await atMainDevice(network, () => kestroRebootNet(network, [item.serialNumber]));
    return true;
  } catch (error) {
    if (isRefusal(error)) throw error;
    return false;
  }
};

type Restart = { since: number; wasAway: boolean; isConfirmed: boolean; sid?: string };
const restarts = new Map<string, Restart>();

/** How long the cloud may take to notice that a device is away. */
const UNNOTICED = 120_000;
const LIMIT = 300_000;

/** `feed`: its power is cut there, as it takes no orders itself. */
export const restartDevice = async (target: Target, feed?: Required<Feed>): Promise<void> => {
  const { network, fromNimbo, item } = target;
  if (isSwitch(target)) trackSwitchCare(target, 'devDetail.restart', eventRecords.evSetFeprebotDevice);
  else trackEvent(eventRecords.ClickRebootVu, undefined, { network, fromNimbo });
  let isConfirmed = true;
  if (feed) {
    const { code, msg } = await cutPower(feed.host, feed.port);
    if (code !== 0) throw new Error(msg);
  } else if (fromNimbo) {
    const { success, msg } = await inGroup(network, () => rebootSpecifiedDevice([item.serialNumber]));
    if (!success) throw new Error(msg || I18n.t('netInfo.vuRebootFailed'));
  } else {
    isConfirmed = await rebootOnSite(target);
  }
  restarts.set(item.serialNumber, { since: Date.now(), wasAway: !!feed, isConfirmed, sid: network.kestroUserToken });
};

/** Asks with the old session: that it has ended is an answer, too. A login could count as a wrong one. */
const answers = async (target: Target, restart: Restart): Promise<boolean> => {
  const { network, fromNimbo, item } = target;
  const { serialNumber, localIp = '', kestroSid = '' } = item;
  if (!fromNimbo && isRouter(target)) return (await kovGetHostName(localIp, kestroSid)).code !== NO_ANSWER;
  if (!fromNimbo && serialNumber === network.mainDeviceSn) {
    const { mainDeviceUrl, kestroUserToken } = network;
    // Sessions end with a restart.
    if (kestroUserToken !== restart.sid) restart.wasAway = true;
    return kestroSysinfoUrl(mainDeviceUrl, kestroUserToken).then(
      () => true,
      (error) => {
        restart.wasAway ||= sessionEnded(error);
        return isRefusal(error);
      },
    );
  }
  return (await getDeviceInfo(network, fromNimbo, serialNumber)).data?.onlineStatus === 'ON';
};

/** Whether the device is restarting, for `useRun`. `isIgnored`: it never heard the order. */
export const followRestart = async (target: Target): Promise<Run & { isLost?: boolean; isIgnored?: boolean }> => {
  const { serialNumber } = target.item;
  const restart = restarts.get(serialNumber);
  if (!restart) return { isRunning: false };
  const isThere = await answers(target, restart).catch(() => false);
  const passed = Date.now() - restart.since;
  restart.wasAway ||= !isThere;
  const isBack = isThere && (restart.wasAway || passed > UNNOTICED);
  if (!isBack && passed < LIMIT) return { isRunning: true };
  restarts.delete(serialNumber);
  return { isRunning: false, isLost: !isBack, ...(isBack && !restart.wasAway && { isIgnored: !restart.isConfirmed }) };
};

const isGone = async ({ network, fromNimbo, item }: Target) => {
  forgetList();
  const { success, deviceList } = await getDevicesList(network, fromNimbo);
  return success && !deviceList.some(({ serialNumber }) => serialNumber === item.serialNumber);
};

/** Takes the device out of its network. On site only one that is offline. */
export const removeDevice = async (target: Target): Promise<void> => {
  const { network, fromNimbo, item } = target;
  trackEvent(eventRecords.evDeleteDevice, undefined, { network, fromNimbo, item });
  const snList = [item.serialNumber];
  try {
    const code = fromNimbo
      ? await inGroup(network, () => _deleteDevFromNimbo(snList))
      : await atMainDevice(network, () => kestroDeleteDevice(network, { snList }));
    if (code !== 0) throw new Error(I18n.t('devDetail.delOffDevFail'));
  } catch (error) {
    // The answer, or that to an earlier try, may have been lost.
    if (!(await isGone(target))) throw error;
  }
  network.neighbors = network.neighbors?.filter(({ serialNumber }) => serialNumber !== item.serialNumber);
  forgetList();
};
