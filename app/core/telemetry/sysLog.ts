import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { dumpList } from '#/core/telemetry/logRingBuffer';
import { outside } from '#/core/telemetry/outside';

let snapshot = '';

/** Keeps the log as it is now, for the report that may follow. */
export const updateSysLogSingleton = () => {
  snapshot = dumpList().join('\n');
};

export const getSysLog = (): string => snapshot;

/** Sends the log of this moment as feedback, in the background. */
export const uploadSysLog = () => {
  updateSysLogSingleton();
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  const report = {
    phoneMac: staId,
    contact: '',
    content: snapshot,
    imgidList: [],
    account: nimboAuth?.account ?? '',
    source: 'appSysLog',
  };
  // Not logged: the next report would hold this one.
  outside.nimboPost?.(Urls.nimboPath.feedback, report, {}, 30000, false).catch(() => {});
};

export const createPan = uploadSysLog;
