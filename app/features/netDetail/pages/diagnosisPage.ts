import type { Routes } from '#/core/navigation';
import { getAppVersion } from '#/platform/phone';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';

type Asked = Omit<Routes['NetDiagnosis'], 'isShowTip'>;

/** It carries the login, so it is for the cloud's own page only, and for no log. */
export const diagnosisPage = ({ network, type, sn, isVuOffline, PanRes = false }: Asked): string => {
  const { key: token, userFlag } = getSession();
  return withFields(`${getNimbo4Url()}/admin/config/diagnose`, {
    token,
    userFlag,
    groupId: network.nimboGroupId,
    type,
    sn,
    status: isVuOffline ? 'OFF' : 'ON',
    appVersion: getAppVersion(),
    PanRes,
  });
};
