import { store } from '#/core/store/store';
import { getSysLog, updateSysLogSingleton } from '#/core/telemetry/sysLog';

export type ReportedNetwork = { networkName?: string; lnid?: string; nimboGroupId?: number };

type Given = {
  content: string;
  contact?: string;
  network?: ReportedNetwork;
  /** Takes the log as it was when the screenshot was made. */
  useCache?: boolean;
  imgidList?: string[];
};

/** What the feedback task sends. Of a network only its name and ids go along. */
export const feedbackForm = ({ content, contact = '', network, useCache = false, imgidList = [] }: Given) => {
  if (!useCache || !getSysLog()) updateSysLogSingleton();
  return {
    content: content.trim(),
    contact: contact.trim(),
    imgidList,
    account: store.getState().app.nimboAuth?.account ?? '',
    source: 'appSuggestion',
    sysLog: getSysLog(),
    ...(network && { networkName: network.networkName, lnid: network.lnid, groupId: network.nimboGroupId }),
  };
};
