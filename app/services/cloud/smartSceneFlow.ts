import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

// How a network shares its Internet lines out.

const slow = { timeout: 30000, wait: 30000 };
const flow = '/service/api/smartscene/flowctrl';

/** What a range of addresses may use and is sure of, in Kbps. */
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

/** What one line of the gateway carries, in Kbps. */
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

/** From then on no limit holds. */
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

/** Takes the place of the policy with the same comment, else of that with the same first address. */
export const configSmartSceneIpFlow = cloudCall((data: OfNetwork<IpFlowPolicy>) => ({
  method: 'PUT',
  route: policies,
  data,
  ...slow,
}));

/** Takes policies as they were read. */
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

/** A network that goes to the Internet by one line. */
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

/** `program`: the key of the scene programme that asks. */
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
