import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import type { NoticeRecord } from './NoticeRecord';
import { type NoticeCount, noticeSources } from './sources';

const PERIOD = 30 * 24 * 3600 * 1000;

type Network = { lnid?: string };
const last: { network?: Network; mode?: string; extraData?: unknown } = {};

const settled = async <T>(work: Promise<T>[]): Promise<T[]> => {
  const results = await Promise.allSettled(work);
  for (const result of results) if (result.status === 'rejected') console.log('a notice source failed', result.reason);
  return results.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []));
};

/** The notices of a network; what is left out is taken from the last call. */
export const getAllNotices = async (
  force = false,
  network?: Network | null,
  mode?: string | null,
  extraData?: unknown,
): Promise<NoticeRecord[]> => {
  if (typeof mode === 'string') last.mode = mode;
  if (network?.lnid) last.network = network;
  if (extraData !== undefined && extraData !== null) last.extraData = extraData;
  const { network: of } = last;
  if (!of || last.mode === 'none') return [];
  const sources = last.mode === 'local' ? noticeSources.local : noticeSources.remote;
  return (await settled(sources.map((source) => source(of, force, last.extraData)))).flat();
};

/** What each account-wide source counts over the last 30 days; sources that fail are left out. */
export const getNoticeClassSummary = async (): Promise<NoticeCount[]> => {
  const now = Date.now();
  const counts = noticeSources.account.flatMap(({ count }) => (count ? [count(now - PERIOD, now)] : []));
  return (await settled(counts)).filter(({ success }) => success);
};

export const getGlobleNoticeNums = async () => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth?.key) return;
  const counts = await getNoticeClassSummary();
  if (!counts.length || !isCurrentLogin(nimboAuth)) return;
  store.dispatch(appActions.setDiagnosisInfoNums(counts.reduce((sum, { totalCount = 0 }) => sum + totalCount, 0)));
};
