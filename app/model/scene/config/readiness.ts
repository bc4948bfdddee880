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

/**
 * Waits until the cloud reports all devices of the network as online, and returns them. The code is -1 if some are
 * still offline after `tries` further reads, or if the first read fails. If it had to wait, it also brings `network` up
 * to date.
 */
export const checkNimboAllDevStatus = async (
  network: NetworkRecord,
  _total?: number,
  tries = 20,
): Promise<Readiness> => {
  const answer = await fetchDevices(network);
  if (!answer.success) return { code: -1, msg: answer.msg, data: {} };
  const { deviceList } = answer;
  let onlineDevices = deviceList.filter(isOnlineNow);
  const areAllOnline = () => onlineDevices.length >= deviceList.length;
  let polls = 0;
  while (!areAllOnline() && polls < tries) {
    polls++;
    await commonDelay(POLL_INTERVAL_MS);
    const onlineAnswer = await fetchDevices(network, 'ON');
    if (onlineAnswer.success) onlineDevices = onlineAnswer.deviceList;
  }
  if (polls) await perpareCommonData(network);

  const retryTime = (polls * POLL_INTERVAL_MS) / 1000;
  const counts = { totalDevCount: deviceList.length, onlineCount: onlineDevices.length };
  trackEvent(eventRecords.evRetryDevOnlineStatus, { ...counts, retryTime }, network);
  if (areAllOnline()) return { code: 0, msg: '', data: { deviceList } };
  return { code: -1, msg: text('existOffLineDevice'), data: polls ? { deviceList: onlineDevices } : {} };
};

type Request = () => Promise<CloudResult<{ data?: unknown }>>;

/** Makes the cloud read something again. Returns whether that has ended; a refused read counts as ended. */
const readAgain = async (
  network: NetworkRecord,
  begin: Request,
  isRunning: Request,
  pace = { every: 2000, tries: 6 },
): Promise<boolean> => {
  const { code } = await callInTenant(network, begin);
  if (code !== 0) return true;
  const hasEnded = (answer: Awaited<ReturnType<Request>>) => answer.code === 0 && !answer.data;
  return !!(await poll(() => callInTenant(network, isRunning), hasEnded, pace));
};

/**
 * Makes the cloud read the state of a switch's ports again, then that of their power supply. Returns whether both reads
 * have ended; a refused one counts as ended.
 */
export const triggerPortAndSwitch = async (sn: string, network: NetworkRecord): Promise<boolean> => {
  const arePortsRead = await readAgain(
    network,
    () => triggerSwitch(sn),
    () => isruningPortAll(sn),
  );
  const isPowerRead = await readAgain(
    network,
    () => triggerPort(sn, false),
    () => isruningPort(sn),
  );
  return arePortsRead && isPowerRead;
};

const MAX_COLLECTIONS = 8;

/**
 * Makes the cloud read the ports of switches anew, before a change starts from them: it notices late what is changed at
 * a switch itself. Doesn't wait for their power supply, which has nothing to do with VLANs. Takes up to 12 seconds for
 * every eight switches, and never throws. Returns whether the ports of any switch may be new.
 */
export const collectPortsOf = async (
  network: NetworkRecord,
  switches: { serialNumber: string }[],
): Promise<boolean> => {
  const waitingSwitches = [...switches];
  let areAnyNew = false;
  const collectRest = async () => {
    for (let device = waitingSwitches.shift(); device; device = waitingSwitches.shift()) {
      const { serialNumber: sn } = device;
      const hasEnded = await readAgain(
        network,
        () => triggerSwitch(sn),
        () => isruningPortAll(sn),
        { every: 1000, tries: 12 },
      );
      if (hasEnded) areAnyNew = true;
    }
  };
  await Promise.all(Array.from({ length: MAX_COLLECTIONS }, collectRest));
  return areAnyNew;
};
