import { atMainDevice } from '#/components/network/mainDeviceSession';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { Run } from '#/core/useRun';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { inGroup } from '#/model/settings/inGroup';
import { rebootSpecifiedDevice } from '#/services/cloud/deviceCare';
import { setDevName } from '#/services/cloud/deviceClients';
import { _deleteDevFromNimbo } from '#/services/cloud/devices';
import { isRefusal } from '#/services/device/DeviceError';
import { kestroSetDevName } from '#/services/device/deviceName';
import { kovGetHostName, kovReboot, kovSetHostName } from '#/services/device/kov/system';
import { kestroDeleteDevice } from '#/services/device/leaveNetwork';
import { kestroRebootNet } from '#/services/device/restart';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { atRouter, demand } from './access';
import type { DevicePage } from './devicePage';

// What can be done with every device, through the cloud or on site. All fail with a text for the user.

/** A device of a network, and the road to it. */
export type Target = Pick<DevicePage, 'network' | 'fromNimbo' | 'item'>;

const isRouter = ({ item }: Target) => isKumaKov(item.productClass, item.softwareVersion);

const NO_ANSWER = 1005;

/** Lists that were read before show the device as it was. */
const forgetList = () => store.dispatch(appActions.clearCloudDeviceList());

export const renameDevice = async (target: Target, name: string): Promise<void> => {
  const { network, fromNimbo, item } = target;
  const { serialNumber } = item;
  if (fromNimbo) {
    const { success, msg } = await inGroup(network, (groupId) => setDevName(serialNumber, groupId, name));
    if (!success) throw new Error(msg || I18n.t('common.unknownError'));
  } else if (isRouter(target)) {
    demand(await atRouter(target, (address, sid) => kovSetHostName(address, sid, name)));
  } else {
    await atMainDevice(network, (_, sid) => kestroSetDevName(sid, { sn: [serialNumber], name }));
  }
  forgetList();
};

const rebootOnSite = async (target: Target) => {
  const { network, item } = target;
  if (isRouter(target)) {
    const reply = await atRouter(target, kovReboot);
    if (reply.code !== NO_ANSWER) demand(reply);
    return;
  }
  try {
    await atMainDevice(network, () => kestroRebootNet(network, [item.serialNumber]));
  } catch (error) {
    // A device that restarts at once gives no answer; one that refuses does.
    if (isRefusal(error)) throw error;
  }
};

type Restart = { since: number; wasAway: boolean };
const restarts = new Map<string, Restart>();

/** How long the cloud may take to notice that a device is away. */
const UNNOTICED = 120_000;
const LIMIT = 300_000;

export const restartDevice = async (target: Target): Promise<void> => {
  const { network, fromNimbo, item } = target;
  trackEvent(eventRecords.ClickRebootVu, undefined, { network, fromNimbo });
  if (fromNimbo) {
    const { success, msg } = await inGroup(network, () => rebootSpecifiedDevice([item.serialNumber]));
    if (!success) throw new Error(msg || I18n.t('netInfo.vuRebootFailed'));
  } else {
    await rebootOnSite(target);
  }
  restarts.set(item.serialNumber, { since: Date.now(), wasAway: false });
};

/** Asks with the old session: that it has ended is an answer, too. A login could count as a wrong one. */
const answers = async (target: Target): Promise<boolean> => {
  const { network, fromNimbo, item } = target;
  const { serialNumber, localIp = '', kestroSid = '' } = item;
  if (!fromNimbo && isRouter(target)) return (await kovGetHostName(localIp, kestroSid)).code !== NO_ANSWER;
  if (!fromNimbo && serialNumber === network.mainDeviceSn) {
    return kestroSysinfoUrl(network.mainDeviceUrl, network.kestroUserToken).then(() => true, isRefusal);
  }
  return (await getDeviceInfo(network, fromNimbo, serialNumber)).data?.onlineStatus === 'ON';
};

/** Whether the device is restarting, for `useRun`. */
export const followRestart = async (target: Target): Promise<Run & { isLost?: boolean }> => {
  const { serialNumber } = target.item;
  const restart = restarts.get(serialNumber);
  if (!restart) return { isRunning: false };
  const isThere = await answers(target).catch(() => false);
  const passed = Date.now() - restart.since;
  restart.wasAway ||= !isThere;
  const isBack = isThere && (restart.wasAway || passed > UNNOTICED);
  if (!isBack && passed < LIMIT) return { isRunning: true };
  restarts.delete(serialNumber);
  return { isRunning: false, isLost: !isBack };
};

/** Takes the device out of its network. On site only one that is offline. */
export const removeDevice = async ({ network, fromNimbo, item }: Target): Promise<void> => {
  trackEvent(eventRecords.evDeleteDevice, undefined, { network, fromNimbo, item });
  const snList = [item.serialNumber];
  const code = fromNimbo
    ? await inGroup(network, () => _deleteDevFromNimbo(snList))
    : await atMainDevice(network, () => kestroDeleteDevice(network, { snList }));
  if (code !== 0) throw new Error(I18n.t('devDetail.delOffDevFail'));
  forgetList();
};
