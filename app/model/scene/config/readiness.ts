import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { isruningPort, triggerPort } from '#/services/switch/cloud/poe';
import { isruningPortAll, triggerSwitch } from '#/services/switch/cloud/ports';

// Whether a network can take a scene now.

const text = (key: string) => I18n.t(`sceneConfig.${key}`);

const POLL_INTERVAL_MS = 3000;

/** Reads the devices from the cloud, not from the store. */
const fetchDevices = (network: NetworkRecord, status?: string) => {
  store.dispatch(appActions.clearCloudDeviceList());
  return getDevicesList(network, true, { page: 1, perPage: 1000, status });
};

type Readiness = { code: 0 | -1; msg: string; data: { deviceList?: DeviceRecord[] } };

/** Waits until all devices of the network are online. `tries`: how often it looks again. */
export const checkNimboAllDevStatus = async (
  network: NetworkRecord,
  _total?: number,
  tries = 20,
): Promise<Readiness> => {
  const all = await fetchDevices(network);
  if (!all.success) return { code: -1, msg: all.msg, data: {} };
  const { deviceList } = all;
  const isComplete = (count: number) => count >= deviceList.length;
  let online = deviceList.filter(isOnlineNow);
  let polls = 0;
  while (!isComplete(online.length) && polls < tries) {
    polls++;
    await commonDelay(POLL_INTERVAL_MS);
    const current = await fetchDevices(network, 'ON');
    if (current.success) online = current.deviceList;
  }
  if (polls) await perpareCommonData(network);
  trackEvent(
    eventRecords.evRetryDevOnlineStatus,
    { totalDevCount: deviceList.length, onlineCount: online.length, retryTime: (polls * POLL_INTERVAL_MS) / 1000 },
    network,
  );
  return isComplete(online.length)
    ? { code: 0, msg: '', data: { deviceList } }
    : { code: -1, msg: text('existOffLineDevice'), data: polls ? { deviceList: online } : {} };
};

/**
 * Makes the cloud read a switch's ports and their power again. Returns whether both reads have ended; a
 * refused one counts as ended.
 */
export const triggerPortAndSwitch = async (sn: string, network: NetworkRecord): Promise<boolean> => {
  type Ask = () => Promise<CloudResult<{ data?: unknown }>>;
  const collect = async (begin: Ask, isRunning: Ask) => {
    if ((await callInTenant(network, begin)).code !== 0) return true;
    const isOver = ({ code, data }: Awaited<ReturnType<Ask>>) => code === 0 && !data;
    return !!(await poll(() => callInTenant(network, isRunning), isOver, { every: 2000, tries: 6 }));
  };
  const ports = await collect(
    () => triggerSwitch(sn),
    () => isruningPortAll(sn),
  );
  const power = await collect(
    () => triggerPort(sn, false),
    () => isruningPort(sn),
  );
  return ports && power;
};
