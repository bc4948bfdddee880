import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { reasonOf } from '#/core/reasonOf';
import { dumpList } from '#/core/telemetry/logRingBuffer';
import { outside } from '#/core/telemetry/outside';

let logSnapshot = '';

/** Keeps the log as it is now, for the report that may follow. */
export const updateSysLogSingleton = () => {
  logSnapshot = dumpList().join('\n');
};

export const getSysLog = (): string => logSnapshot;

/** What the maker is told. */
export type Feedback = {
  phoneMac?: string;
  contact: string;
  content?: string;
  text?: string;
  imgidList: string[];
  account?: string;
  source: string;
};

/**
 * Sends the application's log, as it is now, to the maker as feedback. Returns whether it has arrived, and if not, why
 * (`msg`). Never throws.
 */
export const uploadSysLog = async (): Promise<{ success: boolean; msg?: string }> => {
  updateSysLogSingleton();
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  const report: Feedback = {
    phoneMac: staId,
    contact: '',
    content: logSnapshot,
    imgidList: [],
    account: nimboAuth?.account ?? '',
    source: 'appSysLog',
  };
  try {
    // Not logged: otherwise the next report would contain this one.
    const reply = await outside.nimboPost?.(Urls.nimboPath.feedback, report, {}, 30000, false);
    return { success: reply?.code === 0, msg: reply?.msg };
  } catch (error) {
    return { success: false, msg: reasonOf(error) };
  }
};

export const createPan = uploadSysLog;
