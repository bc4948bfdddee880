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
  id?: string;
  /** What the kind is called. */
  desc?: string;
  /** The newest one's title. */
  content?: string;
  totalCount?: number;
  unReadNum?: number;
  readNum?: number;
  [field: string]: unknown;
};

type AccountNotices = {
  searchFunc?: (pageIndex: number, pageSize: number, options: object) => Promise<Page>;
  countNumFunc?: (period: Period) => Promise<NoticeClassSummary>;
  deleteFunc: (id: number) => Promise<Outcome>;
  toListNavigator: (navigation?: unknown) => void;
};

const NIMBO_WARN = 'nimboWarn';
const PERIOD = 30 * 24 * 3600 * 1000;

const kinds = new Map<string, AccountNotices>();

const refused = (key: string): Outcome => ({ success: false, msg: I18n.t(key) });

/** Notices that belong to the account and not to one network, each kind with a list of its own. */
export const addGlobleNoticeHandler = (
  typeName: string,
  searchFunc?: AccountNotices['searchFunc'],
  countNumFunc?: AccountNotices['countNumFunc'],
  deleteFunc: AccountNotices['deleteFunc'] = async () => refused('notice.unSupport'),
  toListNavigator: AccountNotices['toListNavigator'] = () => {},
) => void kinds.set(typeName, { searchFunc, countNumFunc, deleteFunc, toListNavigator });

export const getGlobleNotice = async (
  pageIndex: number,
  pageSize: number,
  options: object = {},
  typeName = NIMBO_WARN,
): Promise<Page> => {
  const kind = kinds.get(typeName);
  if (!kind) return refused('notice.noProcessor');
  return kind.searchFunc?.(pageIndex, pageSize, options) ?? refused('notice.paramError');
};

export const deleteGlobleNotice = async (id: number, typeName = NIMBO_WARN): Promise<Outcome> =>
  kinds.get(typeName)?.deleteFunc(id) ?? refused('notice.noProcessor');

export const naivgateToSingleNoticeClass = (typeName: string, navigation?: unknown) =>
  kinds.get(typeName)?.toListNavigator(navigation);

/** How many there are of each kind from the last 30 days; what could not be counted is left out. */
export const getNoticeClassSummary = async (): Promise<NoticeClassSummary[]> => {
  const endTime = Date.now();
  const period = { startTime: endTime - PERIOD, endTime };
  const counts = await Promise.allSettled([...kinds.values()].map(({ countNumFunc }) => countNumFunc?.(period)));
  return counts.flatMap((count) => {
    if (count.status === 'fulfilled') return count.value?.success ? [count.value] : [];
    console.log('notices not counted', count.reason);
    return [];
  });
};

/** Brings the badge of the messages up to date, where there are pages to read them on. */
export const getGlobleNoticeNums = async () => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth?.key || !hasRoute('MsgLargeClassList')) return;
  const counts = await getNoticeClassSummary();
  if (!counts.length || !isCurrentLogin(nimboAuth)) return;
  store.dispatch(appActions.setDiagnosisInfoNums(counts.reduce((sum, { totalCount = 0 }) => sum + totalCount, 0)));
};
