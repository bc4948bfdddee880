import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';
import type { VlanPool } from '#/services/cloud/smartScene';

// The Wi-Fis and VLANs of a network as the cloud plans them. `program`: the key of the scene programme that makes the
// change.

const slow = { timeout: 30000, wait: 30000 };
const base = '/service/api/smartscene';

const vlans = (groupId: GroupId, program?: string) =>
  route`/service/api/smartscene/network/vlandhcpconf?group_id=${groupId}&smartscene_conf_type=${program}&access_token=`;

export const configSmartSceneVlanInfo = cloudCall((groupId: GroupId, pool: VlanPool, program?: string) => ({
  method: 'POST',
  route: vlans(groupId, program),
  data: pool,
  ...slow,
}));

/** Expects the pool as it was read. Its ports are free afterwards. */
export const deleteSmartSceneVlanInfo = cloudCall((groupId: GroupId, pool: VlanPool, program?: string) => ({
  method: 'DELETE',
  route: vlans(groupId, program),
  data: pool,
  ...slow,
}));

export type SceneSsidConf = {
  /** 1 is the main Wi-Fi, 8 the guest Wi-Fi. */
  wlanId: number;
  /** Absent for a Wi-Fi that isn't a business of the scene. */
  vlanId?: number;
  ssidName: string;
  password?: string;
  /** Only written: the Wi-Fi has no password. */
  isOpen?: boolean;
  isGuest?: boolean;
  tmngt?: { tmngtName: string; tmmode: string; ssidTmngInfo: object };
};

export const getSmartSceneSsidList = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: SceneSsidConf[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/network/ssid?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** Wi-Fis that aren't in the list stay as they are. */
export const configSmartSceneSsidList = cloudCall((groupId: GroupId, ssids: SceneSsidConf[], program?: string) => ({
  method: 'POST',
  route: route`/service/api/smartscene/network/ssid?group_id=${groupId}&smartscene_conf_type=${program}&access_token=`,
  data: ssids,
  ...slow,
}));

export const deleteSmartSceneSsidInfo = cloudCall((groupId: GroupId, wlanId: number, program?: string) => ({
  method: 'DELETE',
  route: route`/service/api/smartscene/network/ssid?group_id=${groupId}&wlan_id=${wlanId}&smartscene_conf_type=${program}&access_token=`,
  data: {},
  ...slow,
}));

/** The VLANs that are blocked from the others. */
export const getSmartSceneAclInfo = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: number[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/acl/config?group_id=${groupId}&access_token=`,
    data: {},
    mayLack: ['list'],
    ...slow,
  }),
);

/** Blocks VLANs from the others, or unblocks them if `enable` is false. */
export const configSmartSceneAcl = cloudCall((data: { groupId: GroupId; enable: boolean; vlanList: number[] }) => ({
  method: 'POST',
  route: `${base}/acl/change?access_token=`,
  data,
  ...slow,
}));

/** An access point whose own LAN port carries a VLAN. */
export type PointVlan = { applySn: string; vlanId: number; portId?: string; transmode?: string };

/** The VLAN of television, if any, and the access points that carry it. `name`: the VLAN's name. */
export const getSmartSceneIptvConfig = cloudCall(
  (
    groupId: GroupId,
    name: string,
  ): CloudRequest<{ data: { vlanDhcp?: VlanPool | null; apLanVlans?: PointVlan[] } }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/iptv/config?group_id=${groupId}&iptv_desc=${name}&access_token=`,
    data: {},
    ...slow,
  }),
);
