import type { NoticeRecord } from './NoticeRecord';
import { currentVisit, tableOf } from './networkNotices';

// Nobody uses this today.

/** Returns what a source found last for the visited network. `success` is false if that is nothing. */
export const getLastNoticeList = (
  moduleName: string,
  mode = currentVisit().mode,
): { success: boolean; noticeList?: NoticeRecord[] } => {
  const table = tableOf(mode);
  if (!table.has(moduleName)) return { success: false };
  const visit = currentVisit();
  const entry = table === tableOf(visit.mode) ? visit.entries.get(moduleName) : undefined;
  const noticeList = entry?.noticeList ?? [];
  return { success: noticeList.length > 0, noticeList };
};
