import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

// How a network shares its Internet lines.

const slow = { timeout: 30000, wait: 30000 };
const flow = '/service/api/smartscene/flowctrl';

/** The highest and the guaranteed rates of a range of addresses, in Kbps. */
export type IpFlowPolicy = {
  isEnable: boolean;
  ipStart: string;
  ipEnd: string;
  mode: string;
  /** The Wi-Fi that it was made for. */
  comment: string;
  maxAllDownRate: number;
  maxAllUpRate: number;
  minAllDownRate: number;
  minAllUpRate: number;
  intf: string;
};

/** The bandwidth of one of the gateway's Internet lines, in Kbps. */
export type GlobalFlowPort = { sn: string; portName: string; isEnable: boolean; downwidth: number; upwidth: number };

type OfNetwork<T> = { groupId: GroupId; list: T[] };

export const getSmartSceneAllFlowConfig = cloudCall(
  (groupId: GroupId): CloudRequest<{ globalList: GlobalFlowPort[]; flowIpPolicyList: IpFlowPolicy[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/flowctrl/config?group_id=${groupId}&access_token=`,
    data: {},
    mayLack: ['globalList', 'flowIpPolicyList'],
    ...slow,
  }),
);

/** The limits of the Wi-Fis for guests. */
export const getSmartSceneGuestSsidConfig = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: { wlanId: number; flowIpPolicyList?: IpFlowPolicy[] }[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/guestssid/config?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

const lines = `${flow}/global?access_token=`;

export const configSmartSceneGlobalFlow = cloudCall((data: OfNetwork<GlobalFlowPort>) => ({
  method: 'POST',
  route: lines,
  data,
  ...slow,
}));

/** Switches all speed limits off. */
export const deleteSmartSceneGlobalFlow = cloudCall((data: OfNetwork<GlobalFlowPort>) => ({
  method: 'DELETE',
  route: lines,
  data,
  ...slow,
}));

const policies = `${flow}/ippolicy?access_token=`;

export const addSmartSceneIpFlow = cloudCall((data: OfNetwork<IpFlowPolicy>) => ({
  method: 'POST',
  route: policies,
  data,
  ...slow,
}));

/** Replaces the policy with the same comment, or else with the same first address. */
export const configSmartSceneIpFlow = cloudCall((data: OfNetwork<IpFlowPolicy>) => ({
  method: 'PUT',
  route: policies,
  data,
  ...slow,
}));

/** Expects the policies as they were read. */
export const deleteSmartSceneIpFlow = cloudCall((data: OfNetwork<IpFlowPolicy>) => ({
  method: 'DELETE',
  route: policies,
  data,
  ...slow,
}));

/** `data` is true while the router balances its lines. */
export const getSmartSceneMllbStatus = cloudCall(
  (sn: string): CloudRequest<{ data: boolean | null }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/network/kov/mllb?sn=${sn}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** A network that uses only one of the Internet lines. */
export type PolicyRouteEntry = {
  /** The gateway. */
  sn: string;
  wanAlias: string;
  wanIp: string;
  lanIp: string;
  lanMask: string;
  lanDesc: string;
};

export const getSmartScenePolicyRouter = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: PolicyRouteEntry[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/routemap/config?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

const routes = (program?: string) =>
  route`/service/api/smartscene/routemap/config?smartscene_conf_type=${program}&access_token=`;

/** `program`: the key of the scene programme that makes the change. */
export const configSmartScenePolicyRouter = cloudCall((data: OfNetwork<PolicyRouteEntry>, program?: string) => ({
  method: 'POST',
  route: routes(program),
  data,
  ...slow,
}));

export const deleteSmartScenePolicyRouter = cloudCall((data: OfNetwork<PolicyRouteEntry>, program?: string) => ({
  method: 'DELETE',
  route: routes(program),
  data,
  ...slow,
}));
