import type { Payloads } from '#/core/store/payloads';
import { store } from '#/core/store/store';
import { getSysLog, updateSysLogSingleton } from '#/core/telemetry/sysLog';

export type ReportedNetwork = { networkName?: string; lnid?: string; nimboGroupId?: number };

type FeedbackFields = {
  content: string;
  contact?: string;
  network?: ReportedNetwork;
  /** Sends the log from the time of the screenshot. */
  useCache?: boolean;
  imgidList?: string[];
};

/**
 * Returns what is sent as feedback: the user's text and account, and the application's log. With `useCache`, that is
 * the log from the time of the screenshot, otherwise a new one. Of a network it holds only the name and ids.
 */
export const feedbackForm = ({
  content,
  contact = '',
  network,
  useCache = false,
  imgidList = [],
}: FeedbackFields): Payloads['suggestion'] => {
  if (!useCache || !getSysLog()) updateSysLogSingleton();
  return {
    content: content.trim(),
    contact: contact.trim(),
    imgidList,
    account: store.getState().app.nimboAuth?.account ?? '',
    source: 'appSuggestion',
    sysLog: getSysLog(),
    networkName: network?.networkName,
    lnid: network?.lnid,
    groupId: network?.nimboGroupId,
  };
};
