import { poll } from '#/core/helpers/poll';
import { triggerUserAppInfo } from '#/services/cloud/childGuard';
import { type CloudSta, cleanClients } from '#/services/cloud/clients';
import {
  type CloudNetwork,
  type CloudRequest,
  cloudCall,
  type GroupId,
  given,
  route,
} from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

/** Tells a home router to report its clients: at once, or if `immediate` is false with its next regular report. */
export const triggerWimNetworkUser = cloudCall((groupId: GroupId, immediate?: boolean, sn?: string) => ({
  method: 'GET',
  route:
    route`/service/api/wim/trigger_network_user?groupId=${groupId}` +
    (immediate === false ? '&type=delayed' : '') +
    given('&sn=', sn) +
    '&access_token=',
}));

/** Times in milliseconds since the epoch. */
type Report = { list: (CloudSta & { updateTime?: number })[]; triggerTime: number; updateTime: number };

/** The clients from the router's last report. */
export const getWimNetworkUser = cloudCall(
  (groupId: GroupId): CloudRequest<Report> => ({
    method: 'GET',
    route: route`/service/api/wim/network_user?groupId=${groupId}&access_token=`,
  }),
  ({ list, ...reply }) => ({ ...reply, list: cleanClients(list ?? []) }),
);

const MAX_REPORT_AGE_MS = 60000;

/** Whether the router has made this report since it was told to. */
const isFresh = ({ success, list = [], triggerTime, updateTime }: Partial<Report> & { success: boolean }) => {
  if (!triggerTime) return false;
  const [firstClient] = list;
  if (!firstClient) return (updateTime ?? 0) > triggerTime;
  return success && (firstClient.updateTime ?? 0) >= triggerTime - MAX_REPORT_AGE_MS;
};

/**
 * Makes a home router report its clients to the cloud, and returns them. If no new report comes within ten seconds,
 * returns the last one. `immediate`: the router reports at once, not with its next regular report. `sn`: the gateway, if
 * it isn't the main device. `withGuard`: the router `guardSn` should also report which apps its clients use.
 */
export const getWimStaList = async (
  network: CloudNetwork,
  immediate = true,
  sn = '',
  withGuard = false,
  guardSn = '',
): Promise<Report['list']> => {
  const { nimboGroupId } = network;
  const { success } = await callInTenant(network, () => triggerWimNetworkUser(nimboGroupId, immediate, sn));
  if (withGuard) void callInTenant(network, () => triggerUserAppInfo(guardSn));
  if (!success) return [];
  let clients: Report['list'] = [];
  const readReport = async () => {
    const report = await callInTenant(network, () => getWimNetworkUser(nimboGroupId));
    clients = (report.success && report.list) || [];
    return report;
  };
  await poll(readReport, isFresh, { every: 1000, tries: 10 });
  return clients;
};
