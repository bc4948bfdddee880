import { appUtil } from '#/core/helpers/appUtil';
import { store } from '#/core/store/store';
import { getAppVersion } from '#/platform/phone';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { withFields } from '#/services/cloud/pageSession';

/** Adds the user's data to the address of a cloud page. Other pages learn nothing of him. */
export const withScanSession = (url: string): string => {
  if (!isCloudAddress(url)) return url;
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  const { teamMembers } = store.getState().userCenter;
  const { team } = (teamMembers ?? {}) as { team?: { companyCode?: string } };
  return withFields(url, {
    account: nimboAuth?.account,
    userFlag: nimboAuth?.userFlag,
    companyCode: team?.companyCode,
    accessKey: nimboAuth?.key,
    staId,
    appVersion: getAppVersion(),
  });
};
