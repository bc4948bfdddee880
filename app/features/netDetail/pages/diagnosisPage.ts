import type { Routes } from '#/core/navigation';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getAppVersion } from '#/platform/phone';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';
import type { Diagnosis } from './routes';

/** Returns what the diagnosis needs to know about a network. */
export const diagnosisOf = (network: NetworkRecord): Diagnosis => {
  const gateway = network.gwLayerDevices?.find(({ productType }) => /VUX|ZOQ/.test(productType));
  return {
    network,
    type: gateway ? network.topoType : 'ap',
    sn: gateway?.serialNumber ?? '',
    isVuOffline: gateway ? !isOnlineNow(gateway) : !network.onlineZOQ && !network.onlineGateway,
  };
};

type DiagnosisParams = Omit<Routes['NetDiagnosis'], 'isShowTip'>;

/** Returns the address of the diagnosis. It contains the login: open it only at the cloud, and never log it. */
export const diagnosisPage = ({ network, type, sn, isVuOffline, PanRes = false }: DiagnosisParams): string => {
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

/** Returns the address of the reasons for the score. It contains the login, too. */
export const scorePage = ({ nimboGroupId }: NetworkRecord): string => {
  const { key: token, userFlag } = getSession();
  const fields = { token, userFlag, groupId: nimboGroupId, appVersion: getAppVersion() };
  return withFields(`${getNimbo4Url()}/admin/config/score`, fields);
};
