import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';
import type { PointVlan } from './smartSceneNetworks';

// Which port carries which VLAN, and how the switches are protected.
// `program`: the key of the scene programme that makes the change.

const slow = { timeout: 30000, wait: 30000 };

/** A VLAN with a mark for every LAN port of the gateway: -1 untagged, 1 tagged, 0 no member. */
export type GatewayPortVlan = { sn: string; vlan: number; port: number[] };

/** Replaces the whole table. */
export const configSmartSceneVuPortVlan = cloudCall((sn: string, table: GatewayPortVlan[], program?: string) => ({
  method: 'POST',
  route: route`/service/api/smartscene/network/vu/portvlan?sn=${sn}&smartscene_conf_type=${program}&access_token=`,
  data: table,
  ...slow,
}));

export type SwitchPortConf = {
  /** Counts from 0. */
  port: number;
  alias: string;
  description: string;
  type: 'Trunk' | 'Access';
  /** The native VLAN. */
  vlan: number;
  /** "ALL" or single VLANs. */
  vlanList: string;
};

/** Writes ports of several switches. Ports that aren't in the list stay as they are. */
export const configSmartSceneMutiSwPortVlan = cloudCall(
  (groupId: GroupId, switches: { sn: string; swPortConfReqs: SwitchPortConf[] }[]) => ({
    method: 'POST',
    route: route`/service/api/smartscene/network/swvlanport/batch?group_id=${groupId}&access_token=`,
    data: switches,
    ...slow,
  }),
);

/** `sn`: the gateway's. */
export const getSmartSceneApVlan = cloudCall(
  (sn: string): CloudRequest<{ data: PointVlan[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/network/ovra/aplanvlan?sn=${sn}&access_token=`,
    data: {},
    mayLack: ['data'],
    ...slow,
  }),
);

/** Replaces the whole list. */
export const configSmartSceneApVlan = cloudCall(
  (groupId: GroupId, sn: string, points: PointVlan[], program?: string) => ({
    method: 'POST',
    route: route`/service/api/smartscene/network/ovra/aplanvlan?group_id=${groupId}&sn=${sn}&smartscene_conf_type=${program}&access_token=`,
    data: points,
    ...slow,
  }),
);

type SwitchGuards = {
  isSupportLoopProtect: boolean;
  loopProtectEnable: boolean;
  isSupportDhcpsnooping: boolean;
  dhcpsnoopingEnable: boolean;
};

export const getSmartSceneNetSnoopingAndLoopStatus = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: SwitchGuards }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/network/loopprotect/dhcpsnooping/status?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** Whether a switch sends television only to the ports where it is watched. */
export type SwitchIgmp = { sn: string; igmpSnoopingEnable: boolean };

const igmp = (groupId: GroupId) =>
  route`/service/api/smartscene/network/switch/igmp/config?group_id=${groupId}&access_token=`;

/** Only the switches that carry television. */
export const getSmartSceneIgmpStatus = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: SwitchIgmp[] }> => ({
    method: 'GET',
    route: igmp(groupId),
    data: {},
    ...slow,
  }),
);

export const configSmartSceneIgmpStatus = cloudCall((groupId: GroupId, switches: SwitchIgmp[]) => ({
  method: 'POST',
  route: igmp(groupId),
  data: switches,
  ...slow,
}));
