import { as, deviceCommand, type Sid } from './deviceCommand';

/** Access points that distribute their clients among themselves. */
export type BalanceGroup = {
  groupName: string;
  /** "flow": by traffic; any other value: by the number of clients. */
  mode: string;
  /** The load at which balancing starts. */
  startThr: number | string;
  /** The allowed difference between two access points. */
  abs: number | string;
  /** How many times a client is refused before it is accepted all the same. */
  accessDenial: number | string;
  deviceList: { devSN: string; devMac: string }[];
};

type Groups<G> = { groupInfo?: G[] };

const row = { module: 'ap_lb', form: 'record', noParse: true } as const;

export const getKestroStaLoadBalance = deviceCommand((sid: Sid) => ({
  ...row,
  sid,
  method: 'devConfig.get',
  result: as<Groups<BalanceGroup> | undefined>,
}));

export const addOrUpKestroStaLoadBalance = deviceCommand((sid: Sid, group: BalanceGroup, update?: boolean) => ({
  ...row,
  sid,
  method: update ? 'devConfig.update' : 'devConfig.add',
  data: { groupInfo: [group] } satisfies Groups<BalanceGroup>,
}));

export const deleteKestroStaLoadBalance = deviceCommand((sid: Sid, groups: { groupName: string }[]) => ({
  ...row,
  noParse: undefined,
  sid,
  method: 'devConfig.del',
  data: { groupInfo: groups } satisfies Groups<{ groupName: string }>,
}));
