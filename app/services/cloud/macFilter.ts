import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** The clients that a network's Wi-Fi refuses ("deny"), or the only clients that it accepts ("allow"). */
export type MacFilter = { group_id: GroupId; type: 'deny' | 'allow'; macList: { mac: string; name: string }[] };

type MacFilterAnswer = { info: Pick<MacFilter, 'macList'> & Partial<MacFilter> };

type SsidFilter = Pick<MacFilter, 'type' | 'macList'> & { wlanId: number | string; templateId?: number | string };

const filterRouteOf = (groupId: GroupId) => route`/service/api/ovra/conf/group/${groupId}/mac_filter?access_token=`;

export const filterRow = (groupId: GroupId): CloudRequest<MacFilterAnswer> => ({
  method: 'GET',
  route: filterRouteOf(groupId),
  mayLack: ['info.macList'],
});

export const getGlobalMacFilterList = cloudCall((groupId: GroupId) => ({ ...filterRow(groupId), timeout: 30000 }));

export const setMacFilterList = cloudCall(
  (groupId: GroupId, filter: MacFilter): CloudRequest => ({
    method: 'PUT',
    route: filterRouteOf(groupId),
    data: filter,
  }),
);

export const getSsidMacFilterList = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: SsidFilter[] }> => ({
    method: 'GET',
    route: route`/service/api/ovra/conf/group/${groupId}/wlan_mac_filter?access_token=`,
    timeout: 30000,
    mayLack: ['data'],
  }),
);

export const setSsidMacFilterList = cloudCall(
  (groupId: GroupId, templateId: string | number, filter: MacFilter & Partial<SsidFilter>) => ({
    method: 'PUT',
    route: route`/service/api/ovra/conf/group/${groupId}/conf_template/${templateId}/wlan_mac_filter?access_token=`,
    data: filter,
  }),
);
