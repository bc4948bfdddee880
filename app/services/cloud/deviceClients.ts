import { Urls } from '#/core/constants/Urls';
import type { CloudSta } from '#/services/cloud/clients';
import { type CloudRequest, cloudCall, failText, type GroupId, route } from '#/services/cloud/cloudCall';

const patient = { timeout: 15000, wait: 15000 };

export const getDevCurrentStaList = cloudCall(
  (sn: string): CloudRequest<{ list: CloudSta[] }> => ({
    method: 'GET',
    route: route`/logbiz/api/sta/device/currentuser?sn=${sn}&access_token=`,
    ...patient,
  }),
);

/** Counts the clients of a device, and those that are slower than `lowRateLimit`. */
export const getDevCurrentStaCount = cloudCall(
  (sn: string, lowRateLimit?: number): CloudRequest<Record<string, unknown>> => ({
    method: 'GET',
    route: route`/logbiz/api/sta/device/currentuser/ratecount?sn=${sn}&low_rate_limit=${lowRateLimit ?? 80}&access_token=`,
    ...patient,
  }),
);

/** The makers and aliases of offline clients. */
export const getOfflineStaOui = cloudCall(
  (
    macs?: string[],
  ): CloudRequest<{ list: { mac: string; manufactureCn: string; organizationCn: string; alias?: string }[] }> => ({
    method: 'GET',
    route: route`/logbiz/api/terminal/alias/oui?mac_list=${macs}&access_token=`,
    failure: failText('utils.getInfoFail'),
  }),
);

export const editStaName = cloudCall((mac: string, alias: string) => ({
  method: 'POST',
  route: '/service/api/terminal/alias?access_token=',
  data: { mac, alias },
}));

export const setDevName = cloudCall((sn: string, groupId: GroupId, hostname: string) => ({
  via: 'direct',
  method: 'POST',
  route: Urls.nimboPath.editDeviceName,
  data: { groupId, sn, hostname },
  wait: 8000,
}));
