import { as, deviceCommand, type Sid } from './deviceCommand';

/** Access points that share their clients out among themselves. */
export type BalanceGroup = {
  groupName: string;
  /** "flow": by traffic; any other value: by the number of clients. */
  mode: string;
  /** From this load on, and from this difference between two access points on. */
  startThr: number | string;
  abs: number | string;
  /** How often a client is turned away before it is let in all the same. */
  accessDenial: number | string;
  deviceList: { devSN: string; devMac: string }[];
};

const row = { module: 'ap_lb', form: 'record', noParse: true } as const;

export const getKestroStaLoadBalance = deviceCommand((sid: Sid) => ({
  ...row,
  sid,
  method: 'devConfig.get',
  result: as<{ groupInfo?: BalanceGroup[] } | undefined>,
}));

export const addOrUpKestroStaLoadBalance = deviceCommand((sid: Sid, group: BalanceGroup, update?: boolean) => ({
  ...row,
  sid,
  method: update ? 'devConfig.update' : 'devConfig.add',
  data: { groupInfo: [group] },
}));

export const deleteKestroStaLoadBalance = deviceCommand((sid: Sid, groups: { groupName: string }[]) => ({
  ...row,
  noParse: undefined,
  sid,
  method: 'devConfig.del',
  data: { groupInfo: groups },
}));
