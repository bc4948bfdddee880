import { type CloudNetwork, type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** Somebody's device that the user wants to reach from afar. */
export type CustomTunnel = {
  /** Absent as long as it is new. */
  id?: string | number;
  groupId: GroupId;
  ip: string;
  port: number;
  name: string;
  /** The kind of device. */
  icon: string;
  type: 'UNKOWN';
};

/** As listed, with the last tunnel to it, if there ever was one. */
export type ListedTunnel = CustomTunnel & {
  id: string | number;
  tunnelId?: string;
  /** "ESTABLISHED": open. */
  tunnelStatus?: string;
  /** Where the cloud lets in who wants to reach the device. */
  localHost?: string;
  localPort?: number | string;
  /** When it opened, in milliseconds, and for how many hours. */
  finishTime?: number;
  vaildTime?: number;
};

const slow = { timeout: 30000, wait: 30000 };

export const getCustomTunnelList = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ list: ListedTunnel[] }> => ({
    method: 'GET',
    route: route`/service/api/tunnel/custom_terminal/list?groupId=${nimboGroupId}&pag=1&size=1000&access_token=`,
    data: {},
    ...slow,
  }),
);

export const addCustomTunnel = cloudCall((_network: unknown, tunnel: CustomTunnel) => ({
  method: 'POST',
  route: '/service/api/tunnel/custom_terminal/upsert?access_token=',
  data: tunnel,
  ...slow,
}));

export const deleteCustomTunnel = cloudCall(({ nimboGroupId }: CloudNetwork, id: string | number) => ({
  method: 'DELETE',
  route: route`/service/api/tunnel/custom_terminal/del?groupId=${nimboGroupId}&id=${id}&access_token=`,
  ...slow,
}));
