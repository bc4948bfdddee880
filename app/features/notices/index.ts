import './sources/noticeNavigatorsModule';
import './sources/noticeSourcesModule';
import './centre/accountKinds';

export { readMessageClasses } from './centre/readMessageClasses';
export { setGlobleInitFinish } from './push/openPushMessage';
export { addTagAliasListener, getRegistrationID, setAlias, setBadge } from './push/pushClient';
export { addGlobleNoticeHandler, getGlobleNoticeNums, getNoticeClassSummary } from './registry/accountNotices';
export { noticeLine } from './registry/category';
export type { NoticeRecord } from './registry/NoticeRecord';
export { addNoticeRemoteHandler, readNotices } from './registry/networkNotices';
export { addNoticeNavigator } from './sources/alarmOpeners';
export { getWarningSwitch, switchWarning } from './sources/warnSwitches';
export { useNotices } from './useNotices';
