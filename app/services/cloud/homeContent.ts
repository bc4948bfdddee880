import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { getAppVersion, getSystemVersion, platformName } from '#/platform/phone';
import { type AppFields, appGet, appPost, withLoginKey } from '#/services/cloud/appPlatform';

const homeRequest = (): AppFields => {
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  return {
    staId,
    version: 6,
    accountId: nimboAuth?.account ?? '',
    userFlag: nimboAuth?.userFlag ?? '',
    appVersion: getAppVersion(),
    staOs: `${platformName} ${getSystemVersion()}`,
  };
};

/**
 * Reads the content of the application's home page from the cloud, such as banners and the notice of a new version, and
 * puts it into the store. If that fails, the stored content stays.
 */
export const gethomeData = async (): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  if (Constant.isHomeApp()) {
    const { success, msg, code, ...content } = await appPost(
      homeRequest(),
      '/ovraapp/tamvelo/homeInfo',
      {},
      10000,
      false,
    );
    if (code === 0 && isCurrentLogin(nimboAuth)) store.dispatch(appActions.setHomeData(content));
    return;
  }
  const { success, msg, ...reply } = await appPost(homeRequest(), '/ovraapp/app2/appHomeInfo', {}, 10000, false);
  if (!success || !isCurrentLogin(nimboAuth)) return;
  const { userCenters2: userCenters, ...content } = reply;
  store.dispatch(appActions.setHomeData({ ...content, userCenters }));
};

export const getIntegralNums = async (): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return;
  const { success, data } = await appGet(withLoginKey(Urls.nimbo4Path.personIntegral(nimboAuth.userFlag)));
  if (isCurrentLogin(nimboAuth)) store.dispatch(appActions.setPersonIntegral((success && data?.score) || 0));
};
