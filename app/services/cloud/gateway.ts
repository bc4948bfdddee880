import { type CloudRequest, cloudCall, failText, type GroupId, route } from '#/services/cloud/cloudCall';

/** Tells a gateway to report its interfaces again. */
export const triggerGwIntfInfo = cloudCall((sn: string) => ({
  method: 'POST',
  route: route`/service/api/vux/device/intf/info/${sn}/trigger?access_token=`,
  data: {},
}));

export type FlowQuery = {
  /** The short name of an interface, or "global" for all of them together. */
  intfShort: string;
  /** Milliseconds since the epoch. */
  start: number;
  end: number;
  /** The interval between two points, such as "day". */
  type: string;
};

/** The highest rates up to `gatherTime`, in bit/s. */
export type FlowPoint = { gatherTime: number; maxPassIn: number; maxPassOut: number };

export const getKovFlowtrend = cloudCall(
  (sn: string, { intfShort, start, end, type }: FlowQuery): CloudRequest<{ data: FlowPoint[] }> => ({
    method: 'GET',
    // This service expects the names of dialer interfaces in lower case.
    route: route`/logbiz/api/vu/flowtrend?sn=${sn}&intfShort=${intfShort.replace('Di', 'di')}&start=${start}&end=${end}&type=${type}&access_token=`,
    data: {},
    timeout: 30000,
    wait: 30000,
    quiet: true,
  }),
);

const patient = { timeout: 15000, wait: 15000 };

/** `linkManagerDevice`: a device of the network is connected to the port. */
export type VuPort = { type: 'LAN' | 'WAN'; port: string; linkManagerDevice: boolean };

export const getVuPortInfo = cloudCall(
  (sn: string): CloudRequest<{ portList: VuPort[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/network/vu/portinfo?sn=${sn}&access_token=`,
    data: {},
    ...patient,
  }),
);

/** `vlanid` is absent or empty for a line without a VLAN. */
export type WanLine = { vlanid?: string; tag?: unknown };

export const getWanPortConfig = cloudCall(
  (sn: string): CloudRequest<{ data: WanLine[] }> => ({
    method: 'GET',
    route: route`/service/api/ovra/conf/device/${sn}/wan?access_token=`,
    data: {},
    ...patient,
  }),
);

/** Whether the network has room for these VLANs. */
export const canAddVlanDhcp = cloudCall((groupId: GroupId, vlans?: (string | number)[]) => ({
  method: 'POST',
  route: route`/service/api/smartscene/network/action/check_allow_vlan_add?group_id=${groupId}&access_token=`,
  data: vlans ?? [],
  failure: failText('utils.getAbilityFail'),
}));
