import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, type CloudResult, cloudCall, route } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

// What the cloud has measured at a device.

export type CloudDevice = { network: NetworkRecord; item: DeviceRecord };

const timeout = 8000;

/** Percent. */
export const getPerformance = cloudCall(
  (sn: string): CloudRequest<{ data: { memoryRate?: unknown; cpuRate?: unknown } }> => ({
    method: 'GET',
    route: route`/service/api/sys/current_performance?sn=${sn}&access_token=`,
    timeout,
  }),
);

/** The same for gateways and controllers, with fractions. */
export const getSysInfo = cloudCall(
  (sn: string): CloudRequest<{ data: { usedRate?: unknown; cpu?: unknown } }> => ({
    method: 'GET',
    route: route`/logbiz/api/vu/sysinfo?sn=${sn}&access_token=`,
    timeout,
  }),
);

/** `type`: "ON" if the device came online; any other means that it went offline. `updateTime` is in milliseconds. */
export type OnOff = { type: string; updateTime: number };

export const getOnOff = cloudCall(
  (sn: string, begin: number, end: number): CloudRequest<{ historys: OnOff[] }> => ({
    method: 'GET',
    route: route`/service/api/device/history/onoff/${sn}?begin=${begin}&end=${end}&access_token=`,
    timeout,
  }),
);

/** Asks the cloud about a device. Throws with the cloud's text if it refuses. */
export const askAbout = async <R>({ network, item }: CloudDevice, call: (sn: string) => Promise<CloudResult<R>>) => {
  const reply = await callInTenant(network, () => call(item.serialNumber));
  if (!reply.success) throw new Error(reply.msg);
  return reply;
};
