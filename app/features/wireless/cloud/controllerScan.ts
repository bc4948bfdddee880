import { Urls } from '#/core/constants/Urls';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudCall, type GroupId, type Row } from '#/services/cloud/cloudCall';
import { fetchOvraappDeviceList } from '#/services/cloud/devices';
import { withTenant } from '#/services/cloud/tenants';
import type { RrmOperation } from './ratioConfig';

const path = (groupId: GroupId) => Urls.nimboPath.getOptimizeACState(groupId);

/** Has the controller's access points scan now, or at that moment (ms). */
export const startControllerScan = cloudCall((groupId: GroupId, acSn: string, scheduleTime?: number) => ({
  method: 'POST',
  route: path(groupId),
  data: { acSn, scheduleTime },
}));

export const cancelControllerScan = cloudCall((groupId: GroupId, acSn: string) => ({
  method: 'DELETE',
  route: path(groupId),
  data: { acSn },
}));

/** All scans, the latest first. */
export const getControllerScans = cloudCall(
  (groupId: GroupId): Row<{ rrmOperates: RrmOperation[] }> => ({ method: 'GET', route: path(groupId) }),
);

/** The serial number of the network's access controller. */
export const getAcSn = async (network: NetworkRecord): Promise<string> => {
  const query = { page: 1, perPage: 20, productType: 'AC' };
  const { success, msg, deviceList } = await withTenant(network, () => fetchOvraappDeviceList(network, query));
  if (!success) throw new Error(msg);
  return deviceList?.[0]?.serialNumber ?? '';
};
