import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';
import type { PointVlan } from './smartSceneNetworks';

// Which port carries which VLAN, and what the switches guard. `program`: the key of the scene programme that asks.

const slow = { timeout: 30000, wait: 30000 };

/** A VLAN with a mark for every LAN port of the gateway: -1 untagged, 1 tagged, 0 no member. */
export type GatewayPortVlan = { sn: string; vlan: number; port: number[] };

/** The whole table takes the place of the one before. */
export const configSmartSceneVuPortVlan = cloudCall((sn: string, table: GatewayPortVlan[], program?: string) => ({
  method: 'POST',
  route: route`/service/api/smartscene/network/vu/portvlan?sn=${sn}&smartscene_conf_type=${program}&access_token=`,
  data: table,
  ...slow,
}));

/** `port` counts from 0, `vlan` is the native one, `vlanList` "ALL" or single ones. Ports that aren't named stay. */
export type SwitchPortConf = {
  port: number;
  alias: string;
  description: string;
  type: 'Trunk' | 'Access';
  vlan: number;
  vlanList: string;
};

/** The same for several switches. */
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

/** The whole list takes the place of the one before. */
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

/** Whether a switch sends television only to where it is watched. */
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
