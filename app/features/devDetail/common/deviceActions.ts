import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { isConfirmed, makeChange } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { Run } from '#/core/useRun';
import { getCommonType, isKumaKov } from '#/model/catalog/deviceKinds';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { followRemoval } from '#/model/devices/followRemoval';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { renameInCloud } from '#/model/devices/renameInCloud';
import { MAX_RESTART_MS, noteRestart, noteSentAway } from '#/model/devices/sentAway';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { rebootSpecifiedDevice } from '#/services/cloud/deviceCare';
import { _deleteDevFromNimbo } from '#/services/cloud/devices';
import { hasSessionEnded, isRefusal } from '#/services/device/DeviceError';
import { kestroSetDevName } from '#/services/device/deviceName';
import { kovGetHostName, kovReboot, kovSetHostName } from '#/services/device/kov/system';
import { kestroDeleteDevice } from '#/services/device/leaveNetwork';
import { kestroRebootNet } from '#/services/device/restart';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { loqReboot, loqSetHostName } from '#/services/switch/loq/loqCare';
import type { Feed } from '../switch/findFeed';
import { cutPower } from '../switch/portActions';
import { switchInUse, trackSwitch } from '../switch/switchInUse';
import { atRouter } from './access';
import { atSmartSwitch } from './atSmartSwitch';
import type { DevicePage } from './devicePage';
import { isRemoved } from './isRemoved';
import { readDevice } from './useDevice';

// Actions for all devices, through the cloud or on site. They throw errors with a text for the user.

/** A device of a network, and whether it is reached through the cloud. */
export type DeviceTarget = Pick<DevicePage, 'network' | 'fromNimbo' | 'item'>;

const isRouter = ({ item }: DeviceTarget) => isKumaKov(item.productClass, item.softwareVersion);

/** Smart switches take no commands from the network's main device. */
const isSmartSwitch = ({ item }: DeviceTarget) => item.productType === 'LOQ';

/**
 * Returns the device's type. A home router behind another one counts as an access point: only its own clients need it.
 */
export const roleOf = ({ productType, devMode }: DeviceRecord) =>
  devMode?.endsWith('Bridge') ? 'AP' : getCommonType(productType);

export const isSwitch = ({ item }: DeviceTarget) => getCommonType(item.productType) === 'SWITCH';

/** Reports an action at a switch. Smart switches have one event for all actions, managed ones one for each. */
export const trackSwitchCare = (
  target: DeviceTarget,
  motionKey: string,
  managedEvent: typeof eventRecords.evSetFep,
) => {
  const device = switchInUse(target);
  trackSwitch(device, I18n.t(motionKey), device.isLoq ? undefined : managedEvent);
};

/** Drops the lists of devices, which show the device as it was. */
const forgetDeviceLists = () => store.dispatch(appActions.clearCloudDeviceList());

/** Sends the name to the device itself, or to the network's main device. */
const renameOnSite = async (target: DeviceTarget, name: string): Promise<unknown> => {
  const { network, item } = target;
  if (isSmartSwitch(target))
    return ensureSuccess(atSmartSwitch(target, (address, token) => loqSetHostName(address, token, name)));
  if (isRouter(target)) return ensureSuccess(atRouter(target, (address, sid) => kovSetHostName(address, sid, name)));
  return atMainDevice(network, (_, sid) => ensureSuccess(kestroSetDevName(sid, { sn: [item.serialNumber], name })));
};

export const renameDevice = async (target: DeviceTarget, name: string): Promise<void> => {
  if (target.fromNimbo) return renameInCloud(target.network, target.item.serialNumber, name);
  const isNamed = async () => (await readDevice(target)).aliasName === name;
  await makeChange(() => renameOnSite(target, name), isNamed);
  forgetDeviceLists();
};

const restartOnSite = async (target: DeviceTarget): Promise<unknown> => {
  const { network, item } = target;
  if (isSmartSwitch(target)) return ensureSuccess(atSmartSwitch(target, loqReboot));
  if (isRouter(target)) return ensureSuccess(atRouter(target, kovReboot));
  return atMainDevice(network, () => ensureSuccess(kestroRebootNet(network, [item.serialNumber])));
};

/** A restart that is followed until the device is back. */
type Restart = {
  startedAt: number;
  /** The device was offline since: it has really restarted. */
  wasAway: boolean;
  /** The command was answered. */
  wasConfirmed: boolean;
  /** How often the device was looked for in vain since it should be back. */
  lateLooks: number;
  /** The session at the network's main device before the restart. */
  sid?: string;
};
/** By serial number. */
const restarts = new Map<string, Restart>();

/** The cloud may need this long to notice that a device is offline. */
const OFFLINE_NOTICE_MS = 120_000;
/** How often a late device is looked for before it counts as lost. A phone that has slept has no connection at first. */
const MAX_LATE_LOOKS = 4;

/**
 * Restarts a device, and notes that, so that `followRestart` can say when it is back. Succeeds also if no answer comes;
 * throws if the command is refused. `feed`: the port at which the device's power is cut instead, because the device
 * itself doesn't answer. `fromNimbo`: through the cloud, not on site.
 */
export const restartDevice = async (target: DeviceTarget, feed?: Required<Feed>): Promise<void> => {
  const { network, fromNimbo, item } = target;
  if (isSwitch(target)) trackSwitchCare(target, 'devDetail.restart', eventRecords.evSetFeprebotDevice);
  else trackEvent(eventRecords.ClickRebootVu, undefined, { network, fromNimbo });
  const sendRestart = () => {
    if (feed) return cutPower(feed.host, feed.port);
    if (fromNimbo) return changeAtCloud(network, () => rebootSpecifiedDevice([item.serialNumber]));
    return restartOnSite(target);
  };
  // A device that restarts at once doesn't answer.
  const wasConfirmed = await isConfirmed(sendRestart());
  noteRestart(network, item);
  // All devices go offline with a gateway, and those of a home with its main router.
  const isHomeMain = Constant.isHomeApp() && item.serialNumber === network.masterList?.[0]?.serialNumber;
  if (isHomeMain || item.devMode === 'ROUTER') noteSentAway(network, 'restarting');
  const sid = network.kestroUserToken;
  // A device without power has certainly been off.
  const wasAway = !!feed && wasConfirmed;
  restarts.set(item.serialNumber, { startedAt: Date.now(), wasAway, wasConfirmed, lateLooks: 0, sid });
};

/**
 * Returns whether a device answers, or undefined if the cloud can't say. `fromNimbo`: reads that from the cloud, not on
 * site. On site, it doesn't sign in again, because the device could count that as a wrong login. If the device answers
 * that the old session has ended, it has restarted, which is noted in `restart`.
 */
const isReachable = async (target: DeviceTarget, restart: Restart): Promise<boolean | undefined> => {
  const { network, fromNimbo, item } = target;
  const { serialNumber, localIp = '', kestroSid = '' } = item;
  if (!fromNimbo && isRouter(target)) return !(await kovGetHostName(localIp, kestroSid)).isUnanswered;
  if (!fromNimbo && serialNumber === network.mainDeviceSn) {
    const { mainDeviceUrl, kestroUserToken } = network;
    // A new session means that the device has restarted.
    if (kestroUserToken !== restart.sid) restart.wasAway = true;
    return kestroSysinfoUrl(mainDeviceUrl, kestroUserToken).then(
      () => true,
      (error) => {
        restart.wasAway ||= hasSessionEnded(error);
        // A device that refuses the request answers, too.
        return isRefusal(error);
      },
    );
  }
  const { code, data } = await getDeviceInfo(network, fromNimbo, serialNumber);
  return fromNimbo && code !== 0 ? undefined : isOnlineNow(data);
};

/**
 * Returns whether a device is still restarting (`isRunning`). Once it isn't: `isLost` if it hasn't come back in time,
 * `isIgnored` if it never got the command.
 */
export const followRestart = async (target: DeviceTarget): Promise<Run & { isLost?: boolean; isIgnored?: boolean }> => {
  const { serialNumber } = target.item;
  const restart = restarts.get(serialNumber);
  if (!restart) return { isRunning: false };
  const answers = await isReachable(target, restart).catch(() => false);
  const passedMs = Date.now() - restart.startedAt;
  restart.wasAway ||= answers === false;
  // Until the cloud notices that the device is offline, an answer says nothing.
  const isBack = answers && (restart.wasAway || passedMs > OFFLINE_NOTICE_MS);
  // If the cloud says that the device is offline, the phone has a connection.
  const isSurelyAway = target.fromNimbo && answers === false;
  const mayBeLate = passedMs < MAX_RESTART_MS || (!isSurelyAway && ++restart.lateLooks < MAX_LATE_LOOKS);
  if (!isBack && mayBeLate) return { isRunning: true };
  restarts.delete(serialNumber);
  if (!isBack) return { isRunning: false, isLost: true };
  if (restart.wasAway) return { isRunning: false, isLost: false };
  // It was never offline. Unless the command was answered, it hasn't arrived.
  return { isRunning: false, isLost: false, isIgnored: !restart.wasConfirmed };
};

/**
 * Removes a device from its network, through the cloud or on site, where it has to be offline. Throws if that fails.
 */
export const removeDevice = async (target: DeviceTarget): Promise<void> => {
  const { network, fromNimbo, item } = target;
  trackEvent(eventRecords.evDeleteDevice, undefined, { network, fromNimbo, item });
  const snList = [item.serialNumber];
  const removeOnSite = async () => {
    const code = await atMainDevice(network, () => ensureSuccess(kestroDeleteDevice(network, { snList })));
    if (code !== 0) throw new Refused(I18n.t('devDetail.delOffDevFail'), code);
  };
  const isDone = () => isRemoved(target);
  await (fromNimbo
    ? changeAtCloud(network, () => _deleteDevFromNimbo(snList), isDone)
    : makeChange(removeOnSite, isDone));
  network.neighbors = network.neighbors?.filter(({ serialNumber }) => serialNumber !== item.serialNumber);
  forgetDeviceLists();
  void followRemoval(network, item.serialNumber);
};
