export { getAllNotices, getGlobleNoticeNums, getNoticeClassSummary } from './allNotices';
export type { NoticeRecord } from './NoticeRecord';
export { noticeSources } from './sources';
