import { hasRoute } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { NoticeRecord, Outcome } from './NoticeRecord';

type Page = Outcome & { data?: NoticeRecord[]; totalCount?: number };
type Period = { startTime: number; endTime: number };

/** How many notices of one kind the account has. */
export type NoticeClassSummary = Outcome & {
  /** Why there is no count. Undefined after a failure. */
  absence?: 'none' | 'pending';
  id?: string;
  /** The name of the kind. */
  desc?: string;
  /** The newest one's title. */
  content?: string;
  totalCount?: number;
  unReadNum?: number;
  readNum?: number;
};

type AccountNotices = {
  searchFunc?: (pageIndex: number, pageSize: number, options: object) => Promise<Page>;
  countNumFunc?: (period: Period) => Promise<NoticeClassSummary>;
  deleteFunc: (id: number) => Promise<Outcome>;
  toListNavigator: (navigation?: unknown) => void;
};

const NIMBO_WARN = 'nimboWarn';
const PERIOD_MS = 30 * 24 * 3600 * 1000;

const kinds = new Map<string, AccountNotices>();

const refusal = (key: string): Outcome => ({ success: false, msg: I18n.t(key) });

/** Registers a kind of notices for the account, which has its own list. */
export const addGlobleNoticeHandler = (
  typeName: string,
  searchFunc?: AccountNotices['searchFunc'],
  countNumFunc?: AccountNotices['countNumFunc'],
  deleteFunc: AccountNotices['deleteFunc'] = async () => refusal('notice.unSupport'),
  toListNavigator: AccountNotices['toListNavigator'] = () => {},
) => void kinds.set(typeName, { searchFunc, countNumFunc, deleteFunc, toListNavigator });

export const getGlobleNotice = async (
  pageIndex: number,
  pageSize: number,
  options: object = {},
  typeName = NIMBO_WARN,
): Promise<Page> => {
  const kind = kinds.get(typeName);
  if (!kind) return refusal('notice.noProcessor');
  return kind.searchFunc?.(pageIndex, pageSize, options) ?? refusal('notice.paramError');
};

export const deleteGlobleNotice = async (id: number, typeName = NIMBO_WARN): Promise<Outcome> =>
  kinds.get(typeName)?.deleteFunc(id) ?? refusal('notice.noProcessor');

export const naivgateToSingleNoticeClass = (typeName: string, navigation?: unknown) =>
  kinds.get(typeName)?.toListNavigator(navigation);

/** Counts the notices of one kind. Never throws. */
const countKind = async (id: string, count: () => Promise<NoticeClassSummary>): Promise<NoticeClassSummary> => {
  try {
    return { ...(await count()), id };
  } catch (error) {
    console.log('notices not counted', id, error);
    return { success: false, msg: '', id };
  }
};

/**
 * Counts the account's notices of the last 30 days, by kind. A kind that could not be counted has `success: false`.
 * `onPart` gets the counts so far: at the beginning those of `earlierCounts`, then again after each answer.
 */
export const countNotices = async (
  earlierCounts: NoticeClassSummary[] = [],
  onPart?: (counts: NoticeClassSummary[]) => void,
): Promise<NoticeClassSummary[]> => {
  const endTime = Date.now();
  const period = { startTime: endTime - PERIOD_MS, endTime };
  const countableKinds = [...kinds].flatMap(([id, { countNumFunc }]) => (countNumFunc ? [{ id, countNumFunc }] : []));
  const counts = countableKinds.map(
    ({ id }) =>
      earlierCounts.find((count) => count.id === id) ?? { success: false, msg: '', id, absence: 'pending' as const },
  );
  onPart?.(counts);
  const countAndTell = async ({ id, countNumFunc }: (typeof countableKinds)[number], index: number) => {
    counts[index] = await countKind(id, () => countNumFunc(period));
    onPart?.(counts);
  };
  await Promise.all(countableKinds.map(countAndTell));
  return counts;
};

/** Like `countNotices`, without the kinds that are empty or could not be counted. */
export const getNoticeClassSummary = async (): Promise<NoticeClassSummary[]> =>
  (await countNotices()).filter(({ success }) => success);

/** Updates the badge of the messages, if the edition has pages for them. */
export const getGlobleNoticeNums = async () => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth?.key || !hasRoute('MsgLargeClassList')) return;
  const counts = await getNoticeClassSummary();
  if (!counts.length || !isCurrentLogin(nimboAuth)) return;
  store.dispatch(appActions.setDiagnosisInfoNums(counts.reduce((sum, { totalCount = 0 }) => sum + totalCount, 0)));
};
