import { type CloudNetwork, type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** A tunnel to a device that the user wants to reach from outside its network. */
export type CustomTunnel = {
  /** Absent while it isn't saved. */
  id?: string | number;
  groupId: GroupId;
  ip: string;
  port: number;
  name: string;
  /** The kind of device. */
  icon: string;
  type: 'UNKOWN';
};

/** An entry of the cloud's list of these tunnels, with the last opened one, if any. */
export type ListedTunnel = CustomTunnel & {
  id: string | number;
  tunnelId?: string;
  /** "ESTABLISHED": open. */
  tunnelStatus?: string;
  /** The cloud's host and port that lead to the device. */
  localHost?: string;
  localPort?: number | string;
  /** When it opened, in milliseconds since the epoch. */
  finishTime?: number;
  /** How many hours it stays open. */
  vaildTime?: number;
};

const slow = { timeout: 30000, wait: 30000 };

export const getCustomTunnelList = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ list: ListedTunnel[] }> => ({
    method: 'GET',
    route: route`/service/api/tunnel/custom_terminal/list?groupId=${nimboGroupId}&pag=1&size=1000&access_token=`,
    data: {},
    mayLack: ['list'],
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
