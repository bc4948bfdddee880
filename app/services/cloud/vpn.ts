import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';

// The remote access that a network's gateway offers, and its users. The gateway's serial number identifies the network.

const slow = { timeout: 30000, wait: 30000 };

/** How many users the gateway allows. */
export const getVpnAccountMaxNum = cloudCall(
  (_network: unknown, sn: string): CloudRequest<{ data: number }> => ({
    method: 'GET',
    route: route`/service/api/gateway/conf/device/${sn}/vpdn/user/maxlimit?access_token=`,
    mayLack: ['data'],
    ...slow,
  }),
);

export type VpnUser = { username: string; password: string };

const usersRouteOf = (sn: string) => route`/service/api/gateway/conf/device/${sn}/vpdn/user?access_token=`;

export const getVpnUser = cloudCall(
  (_network: unknown, sn: string): CloudRequest<{ data: { username: string; pswPlaintext?: string }[] }> => ({
    method: 'GET',
    route: usersRouteOf(sn),
    mayLack: ['data'],
    quiet: true,
    ...slow,
  }),
  ({ data, ...reply }) => ({
    ...reply,
    success: reply.code === 0,
    data: (data ?? []).map((user): VpnUser => ({ ...user, password: user.pswPlaintext ?? '' })),
  }),
);

export const addVpnUser = cloudCall(
  (_network: unknown, sn: string, list: { userName: string; password: string }[]) => ({
    method: 'POST',
    route: route`/service/api/gateway/conf/device/${sn}/vpdn/user/batch?access_token=`,
    data: list,
    quiet: true,
    ...slow,
  }),
);

export const updateVpnUser = cloudCall((_network: unknown, sn: string, userName: string, password: string) => ({
  method: 'PUT',
  route: usersRouteOf(sn),
  data: { userName, password },
  quiet: true,
  ...slow,
}));

export const deleteVpnUser = cloudCall((_network: unknown, sn: string, userName: string) => ({
  method: 'DELETE',
  route: usersRouteOf(sn),
  data: { userName },
  ...slow,
}));

/** The gateway's L2TP over IPsec document, in the gateway's own spelling. */
export type VpnConfig = {
  /** Whether the VPN is on. */
  vpdnEnalbe: boolean;
  forceIpsec: unknown;
  /** First and last address for the users, with a blank between. */
  ipLocalPool: string;
  tunnelIntfAddr: string;
  /** DNS servers with blanks between. */
  ipcpDns: string;
  ikePrePassword: string;
  ikePolicyEncryption: string;
  ikePolicyHash: string;
  ikePolicyGroup: string;
  transformSet1: string;
  transformSet2: string;
  ipsecIntfAlais: string;
};

const config = (sn: string) => route`/service/api/gateway/conf/device/${sn}/l2tp/over/ipsec/vpn`;

export const getVpnConfig = cloudCall(
  (_network: unknown, sn: string): CloudRequest<{ data: VpnConfig }> => ({
    method: 'GET',
    route: `${config(sn)}?access_token=`,
    mayLack: ['data'],
    quiet: true,
    ...slow,
  }),
);

/** `confType`: the key of the scene programme that makes the change. */
export const setVpnConfig = cloudCall((_network: unknown, sn: string, data: Partial<VpnConfig>, confType?: string) => ({
  method: 'POST',
  route: `${config(sn)}?${confType ? route`smartscene_conf_type=${confType}&` : ''}access_token=`,
  data,
  quiet: true,
  ...slow,
}));
