import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getZarStatus, type ZarStatus } from '#/services/cloud/optimisation';
import { callInTenant } from '#/services/cloud/tenants';
import type { DeviceError } from '#/services/device/DeviceError';
import { type DeviceData, type DeviceResult, dataOf, type Host, type Sid } from '#/services/device/deviceCommand';
import { getKestroZarStatus, type ZarQuery } from '#/services/device/zar';

/** Asks the network's main device, with a new session where the last one has ended. Never fails. */
export const askMainDevice = <T>(
  network: NetworkRecord,
  ask: (sid: Sid, host: Host) => Promise<DeviceResult<T>>,
): Promise<{ code: number; data?: T }> =>
  atMainDevice(network, async (host, sid) => ({ code: 0, data: await dataOf(ask(sid, host)) })).catch(
    (error: DeviceError) => ({ code: error.code || -1 }),
  );

/** What the main device tells of a run, the last one, or whether one is needed; undefined when that can't be read. */
export const readAtDevice = async (network: NetworkRecord, mode: ZarQuery['mode']): Promise<DeviceData | undefined> => {
  const { data } = await askMainDevice(network, (sid, host) => getKestroZarStatus(sid, { mode }, host));
  return data || undefined;
};

export const readInCloud = async (network: NetworkRecord) => {
  const { nimboGroupId, mainDeviceSn = '' } = network;
  const reply = await callInTenant(network, () => getZarStatus(nimboGroupId, mainDeviceSn));
  const data: Partial<ZarStatus> = reply.data ?? {};
  return { ...reply, data };
};
