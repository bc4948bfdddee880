import type { ConflictDevice } from '#/model/conflict/ConflictDevice';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** What a notice says. */
export type NoticeData = {
  /** Only in the cloud. */
  id?: number | string;
  warnType: number;
  warnLevel?: string;
  /** What kind of notice it is. */
  fenglei?: 'warn' | 'notice' | 'lucky' | 'score';
  /** In milliseconds since the epoch. */
  createTime?: number;
  warnTypeDesc?: string;
  warnLog?: string;
  /** What to do about it. */
  solution?: string;
  /** Reported by the cloud, not by the devices. */
  fromNimbo?: boolean;
  /** Shown before all others. */
  pinned?: boolean;
  /** The network's group in the cloud, -1 without one. */
  groupId?: number;
  /** The user has read it. */
  read?: boolean;
  /** From the list of all networks. */
  fromGloble?: boolean;
  /** The problem is over. */
  isEliminate?: boolean;
  /** What the alarm is about, such as a port of the device. */
  identityKey?: string;
  /** The name of the network. */
  buildName?: string;
  /** The devices that belong to another network. */
  devList?: ConflictDevice[];
  sn?: string;
  deviceName?: string;
  productClass?: string;
  /** The number of older notices of its source that are not in the list. */
  older?: number;
};

export type Outcome = { success: boolean; msg: string };

export type NoticeRecord = {
  data: NoticeData;
  /** Opens the screen where the problem can be solved. */
  navigateFunc: (data: NoticeData, navigation?: unknown) => Promise<void>;
  /** Deletes it in the cloud. With `enable` false there will be no more of its kind in this network. */
  delFunc?: (data: NoticeData, options?: { enable?: boolean }) => Promise<Outcome>;
  /** Hides it on this phone. */
  delFuncLocal?: () => Promise<void>;
};

export const groupIdOf = ({ nimboGroupId }: NetworkRecord): number => nimboGroupId ?? -1;

/** Returns the number of older notices that are not in the list. */
export const olderThan = (notices: NoticeRecord[]): number =>
  notices.reduce((sum, { data }) => sum + (data.older ?? 0), 0);
