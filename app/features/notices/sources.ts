import type { NoticeRecord } from './NoticeRecord';

type Network = { lnid?: string };
export type NoticeCount = { success: boolean; totalCount?: number; [field: string]: unknown };

/** Reads the notices of one network, from its devices or from the cloud. */
export type NetworkNoticeSource = (network: Network, force: boolean, extraData?: unknown) => Promise<NoticeRecord[]>;
/** Knows the notices of a whole account. */
export type AccountNoticeSource = { count?: (startTime: number, endTime: number) => Promise<NoticeCount> };

export const noticeSources = {
  local: [] as NetworkNoticeSource[],
  remote: [] as NetworkNoticeSource[],
  account: [] as AccountNoticeSource[],
};
