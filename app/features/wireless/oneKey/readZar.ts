import { atCloud } from '#/model/cloud/atCloud';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudResult, failed } from '#/services/cloud/cloudCall';
import { getZarStatus, type ZarStatus } from '#/services/cloud/optimisation';
import { type DeviceData, type DeviceResult, dataOf, type Host, type Sid } from '#/services/device/deviceCommand';
import { getKestroZarStatus, type ZarQuery } from '#/services/device/zar';

/** Asks the network's main device, with a new session if the last one has ended. Never throws. */
export const askMainDevice = <T>(
  network: NetworkRecord,
  command: (sid: Sid, host: Host) => Promise<DeviceResult<T>>,
): Promise<{ code: number; data?: T; isUnanswered?: true }> =>
  atMainDevice(network, async (host, sid) => ({ code: 0, data: await dataOf(command(sid, host)) })).catch((error) => ({
    code: error.code || -1,
    isUnanswered: failed(error).isUnanswered,
  }));

/**
 * Reads from the main device a run's state, the last result, or whether a run is needed. Returns undefined if it can't.
 */
export const readAtDevice = async (network: NetworkRecord, mode: ZarQuery['mode']): Promise<DeviceData | undefined> => {
  const { data } = await askMainDevice(network, (sid, host) => getKestroZarStatus(sid, { mode }, host));
  return data || undefined;
};

type CloudStatus = Pick<CloudResult, 'success' | 'msg' | 'isUnanswered'> & { data: Partial<ZarStatus> };

/** Reads the same from the cloud. Never throws: check `success`. */
export const readInCloud = async (network: NetworkRecord): Promise<CloudStatus> => {
  const { mainDeviceSn = '' } = network;
  try {
    const { data = {} } = await atCloud(network, (groupId) => getZarStatus(groupId, mainDeviceSn));
    return { success: true, msg: '', data };
  } catch (error) {
    return { ...failed(error), data: {} };
  }
};
