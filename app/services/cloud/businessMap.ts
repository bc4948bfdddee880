import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

// What a network is used for, VLAN by VLAN, and what is wrong with it.

const slow = { timeout: 30000, wait: 30000 };

export type BusinessMapEntry = {
  vlanId: number;
  /** "IPTV" for television. */
  desc: string;
  /** "abnormal", in upper or lower case, while something is wrong. */
  status: string;
};

export const getSmartSceneBusiness = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: BusinessMapEntry[] }> => ({
    method: 'GET',
    route: route`/service/api/bizmap/list?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** A fault in a business. The request to repair it sends the whole record back. */
export type BusinessAbnormality = {
  type: string;
  desc: string;
  advise?: string;
  sn: string;
  /** "ONEKEY": the cloud can repair it. */
  resolveType?: string;
};

/** The DHCP pool of a business. */
export type BusinessDhcp = {
  svi: string;
  sn: string;
  startIp: string;
  endIp: string;
  dhcpUsedNum: number;
  runningOutOfDhcp: boolean;
  leaseMins: number;
};

export type BusinessDetail = {
  dhcpInfo: BusinessDhcp[];
  abnormalList: BusinessAbnormality[];
  wirelessInfo: { ssid: string }[];
  /** `port` counts from 0 at switches, from 1 at gateways. */
  deviceList: { sn: string; portList?: { port: number; status: string }[] }[];
};

export const getSmartSceneBusinessDetail = cloudCall(
  (groupId: GroupId, vlan: number): CloudRequest<BusinessDetail> => ({
    method: 'GET',
    route: route`/service/api/bizmap/detail?group_id=${groupId}&vlan=${vlan}&access_token=`,
    data: {},
    ...slow,
  }),
);

export const resolveSmartSceneWarn = cloudCall((data: BusinessAbnormality & { group_id: GroupId; vlanId: number }) => ({
  method: 'POST',
  route: route`/service/api/bizmap/abnormal/action/restore?group_id=${data.group_id}&access_token=`,
  data,
  ...slow,
}));
