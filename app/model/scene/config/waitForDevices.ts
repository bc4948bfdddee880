import { inTurn, isTaken } from '#/core/helpers/inTurn';
import { commonDelay, getTimeStamp } from '#/core/helpers/time';
import { showToast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { getDevicesListFromNimbo } from '#/model/devices/cloudDevices';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type DeviceLog, getDevConfigState } from '#/services/cloud/sceneConfig';
import { cloudNow } from '#/services/cloud/transport';

const POLL_INTERVAL_MS = 2000;
/** For a whole scene, unless the cloud predicts more. */
const MAX_BUSY_MS = 180000;
const predictedMs = new Map<string, number>();

/** Notes how many seconds the devices of a network will take for the scene that they were just sent. */
export const expectBusy = ({ lnid }: NetworkRecord, seconds = 0): void => {
  predictedMs.set(lnid, seconds * 1000);
};

const maxBusyMsOf = ({ lnid }: NetworkRecord) => Math.max(MAX_BUSY_MS, predictedMs.get(lnid) ?? 0);
/** New settings may take a device offline for a moment. */
const MAX_OFFLINE_MS = 30000;
/** The message covers the page, so it disappears and comes back. */
const MESSAGE_DURATION_MS = 4000;
const MESSAGE_INTERVAL_MS = 20000;

export const isPending = ({ status }: DeviceLog) => status === 'RUNNING' || status === 'QUEUE';

/** Whether devices of a network are still applying settings. */
const areBusy = async (network: NetworkRecord): Promise<boolean> => {
  const { data } = await atCloud(network, (groupId) => getDevConfigState(groupId, { page: 0, perPage: 100 }));
  const now = cloudNow();
  const startedAfter = now - maxBusyMsOf(network);
  const pendingCommands = (data?.execDevLogs ?? []).filter(
    (command) => isPending(command) && command.createTime > startedAfter,
  );
  const isAnyRecent = pendingCommands.some(({ createTime }) => createTime > now - MAX_OFFLINE_MS);
  if (!pendingCommands.length || isAnyRecent) return isAnyRecent;
  // A device that has been offline for longer won't apply anything soon.
  const { deviceList } = await getDevicesListFromNimbo(network, {});
  const offlineSns = deviceList.filter((device) => !isOnlineNow(device)).map(({ serialNumber }) => serialNumber);
  return pendingCommands.some(({ devSn }) => !offlineSns.includes(devSn));
};

const sayBusy = () =>
  showToast({
    kind: 'toast',
    text: I18n.t('NetSceneSmart.devicesBusy'),
    position: 'top',
    duration: MESSAGE_DURATION_MS,
  });

const readUserFlag = () => store.getState().app.nimboAuth?.userFlag;

/** Throws if this user has signed out: a change that has waited would be made with the next user's login. */
const demandUser = (userFlag?: string) => {
  if (readUserFlag() !== userFlag) throw new Error(I18n.t('cloudCommon.sessionNotValid'));
};

/**
 * Waits until the devices have applied the last settings that the cloud has sent them, and shows a message meanwhile.
 * Gives up without an error when time is up or `isWanted` returns false. Throws if the user has signed out. Cloud
 * settings replace all settings of a device: a change written too early would be overwritten by them, or overwrite them.
 */
export const waitForDevices = async (network: NetworkRecord, isWanted = () => true): Promise<void> => {
  const userFlag = readUserFlag();
  const startedAt = performance.now();
  let isBusy = false;
  let message = 0;
  let messageAt = Number.NEGATIVE_INFINITY;
  while (performance.now() - startedAt < maxBusyMsOf(network)) {
    // The new settings may cut off the phone, too.
    isBusy = await areBusy(network).catch(() => isBusy);
    if (!isBusy || !isWanted() || readUserFlag() !== userFlag) break;
    if (performance.now() - messageAt >= MESSAGE_INTERVAL_MS) {
      messageAt = performance.now();
      message = sayBusy();
    }
    await commonDelay(POLL_INTERVAL_MS);
  }
  overlays.close(message);
  demandUser(userFlag);
};

const turnKey = ({ lnid }: NetworkRecord) => `scene ${lnid}`;

/** Whether a change of the network's scene is being saved. */
export const isSceneChanging = (network: NetworkRecord): boolean => isTaken(turnKey(network));

/**
 * Runs one change of a scene at a time. If several waited for the same devices, they would begin at the same moment.
 * Throws instead if the user has signed out meanwhile.
 */
export const inSceneTurn = <T>(network: NetworkRecord, work: () => Promise<T>): Promise<T> => {
  if (isSceneChanging(network)) sayBusy();
  const userFlag = readUserFlag();
  return inTurn(turnKey(network), async () => {
    demandUser(userFlag);
    return work();
  });
};

/** Runs a change of something that a scene sets, too. Waits for the devices first, except on site. */
export const withSceneSettled = <T>(network: NetworkRecord, fromNimbo: boolean, work: () => Promise<T>): Promise<T> =>
  fromNimbo
    ? inSceneTurn(network, async () => {
        await waitForDevices(network);
        return work();
      })
    : work();

/** Changes a part of a scene. Returns when it began: the devices' earlier commands belong to other changes. */
export const changeScene = (network: NetworkRecord, work: () => Promise<unknown>): Promise<number> =>
  withSceneSettled(network, true, async () => {
    const startedAt = getTimeStamp();
    await work();
    return startedAt;
  });
