import { type CloudNetwork, type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

const slow = { timeout: 30000, wait: 30000 };

/** A range of addresses in the pool of a VLAN. `vlan` and `netSegment` identify the pool. */
export type IpSegment = {
  /** Absent while it isn't saved. */
  id?: number | string;
  vlan: number | string;
  /** The gateway's own address in the VLAN. */
  netSegment: string;
  mask?: string;
  /** Given out by the gateway, or set by hand. */
  type: 'DHCP' | 'STATIC';
  startIp: string;
  endIp: string;
  /** Its name. */
  remark: string;
  /** The gateway that serves it. */
  sn?: string;
  ipUsedCount?: number;
  existConflict?: boolean;
};

/** A client that uses an address. */
export type IpClient = {
  mac?: string;
  alias?: string;
  /** "DEVICE", "WIRELESS_STA", or any other value for a client on a switch. */
  type?: string;
  deviceName?: string;
  deviceSn?: string;
  linkedSsidInfo?: { ssid: string }[];
  linkedSwInfo?: { sn?: string; port?: string }[];
  clientType?: string;
  clientClass?: string;
  bindType?: string;
};

/** What is known of an address that is or was in use. */
export type IpRecord = {
  ip: string;
  type?: 'DHCP' | 'SOLID';
  /** One MAC, or all MACs that were seen on the address. */
  mac?: string;
  arpBindMac?: string;
  binded?: boolean;
  arpBinded?: boolean;
  conflicted?: boolean;
  onlineStatus?: string;
  remark?: string;
  poolName?: string;
  clientInfoList?: IpClient[];
};

const readSegments = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: IpSegment[] }> => ({
    method: 'GET',
    route: route`/service/api/ipmanager/ip_segs/group/${groupId}?access_token=`,
    data: {},
    ...slow,
    mayLack: ['data'],
  }),
);

/** Returns those of a network's ranges that belong to one pool. */
export const rangesOfPool = (ranges: IpSegment[], vlanId?: number | string, gatewayIp?: string): IpSegment[] =>
  ranges.filter(({ vlan, netSegment }) => `${vlan}` === `${vlanId}` && netSegment === gatewayIp);

/** The ranges of a network, or of one pool. */
export const getSmartSceneIpSegs = async (
  { nimboGroupId }: CloudNetwork,
  vlanId?: number | string,
  gatewayIp?: string,
): ReturnType<typeof readSegments> => {
  const reply = await readSegments(nimboGroupId);
  if (vlanId === undefined && gatewayIp === undefined) return reply;
  return { ...reply, data: rangesOfPool(reply.data ?? [], vlanId, gatewayIp) };
};

/** Saves all ranges of a pool. `program`: the key of the scene programme that makes the change. */
export const addSmartSceneIpSegs = cloudCall((sn: string, segs: IpSegment[], program?: string) => ({
  method: 'POST',
  route: route`/service/api/ipmanager/ip_seg/device/${sn}?smartscene_conf_type=${program ?? ''}&access_token=`,
  data: { segs },
  ...slow,
}));

export const deleteSmartSceneIpSeg = cloudCall((id: number | string) => ({
  method: 'DELETE',
  route: route`/service/api/ipmanager/ip_seg/${id}?access_token=`,
  data: {},
  ...slow,
}));

/** The addresses of a range that are or were in use, and the gateway's own. */
export const getSegIpInfo = cloudCall(
  (id: GroupId, gatewayIp: string): CloudRequest<{ data: IpRecord[]; gateway: Partial<IpRecord> }> => ({
    method: 'GET',
    route: route`/service/api/ipmanager/ip_segs/${id}/ip_detail?gateway_ip=${gatewayIp}&access_token=`,
    data: {},
    ...slow,
    mayLack: ['data'],
  }),
);

/** Tells the cloud to ask the gateway which client uses which address. */
export const triggerIpStaInfo = cloudCall((groupId: GroupId, data: { sn?: string } = {}) => ({
  method: 'POST',
  route: route`/service/api/ipmanager/group/${groupId}/action/trigger_refresh_ip?access_token=`,
  data,
  ...slow,
}));

/** The clients with these MACs. */
export const getIpConfilctStaInfo = cloudCall(
  (sn: string, macs: string): CloudRequest<{ data: IpClient[] }> => ({
    method: 'GET',
    route: route`/service/api/ipmanager/device/${sn}/conflict_info?macs=${macs}&access_token=`,
    data: {},
    ...slow,
  }),
);

export const setIpRemark = cloudCall((groupId: GroupId, ipRemarks: { ip: string; mac: string; remark: string }[]) => ({
  method: 'POST',
  route: route`/service/api/ipmanager/group/${groupId}/action/upd_ip_remark?access_token=`,
  data: { ipRemarks },
  ...slow,
}));

/** How many addresses of each pool are bound. */
export const getAllNetBindInfo = cloudCall(
  (
    sn: string,
    list: { ip: string; mask: string; desc: string }[],
  ): CloudRequest<{
    data: { desc: string; ip: string; mask: string; ipBindedCount: number; ipNotBindedCount: number }[];
  }> => ({
    method: 'POST',
    route: route`/service/api/ipmanager/device/${sn}/net_segs/bind_info?access_token=`,
    data: { list },
    ...slow,
  }),
);

export type BindEntity = {
  ip: string;
  /** The pool's name, or the address itself. */
  poolName: string;
  mac: string;
  mask: string;
  dns: string;
  gateway: string;
  onlineStatus: 'ON' | 'OFF';
  only_bind_arp: boolean;
};

/** Reserves addresses for their clients. `arpOnly`: for addresses that were set by hand. */
export const bindIpMacList = cloudCall((sn: string, arpOnly: boolean, bindEntityList: BindEntity[]) => ({
  method: 'POST',
  route: route`/service/api/ipbindmanager/device/${sn}/action/bind?only_bind_arp=${arpOnly}&access_token=`,
  data: { bindEntityList },
  ...slow,
}));

export const unbindIpMacList = cloudCall((sn: string, unbindIpList: string[]) => ({
  method: 'POST',
  route: route`/service/api/ipbindmanager/device/${sn}/action/unbind?access_token=`,
  data: { unbindIpList },
  ...slow,
}));

const verificationRouteOf = (sn: string) => route`/service/api/ipbindmanager/device/${sn}/action/strict_verification`;

/** Sets whether clients without a reserved address are refused. */
export const unbindForbidNet = cloudCall((sn: string, enable: boolean) => ({
  method: 'POST',
  route: `${verificationRouteOf(sn)}?enable=${enable}&access_token=`,
  data: {},
  ...slow,
}));

export const getUnbindForbidNetStatus = cloudCall(
  (sn: string): CloudRequest<{ data: boolean }> => ({
    method: 'GET',
    route: `${verificationRouteOf(sn)}?access_token=`,
    data: {},
    ...slow,
  }),
);

/** Stores what kind of device each client is. */
export const setStasAliasTypes = cloudCall((list: { mac: string; clientClass?: string; clientType: string }[]) => ({
  method: 'POST',
  route: '/logbiz/api/terminal/info?access_token=',
  data: { list },
  ...slow,
}));
