import { Constant } from '#/core/constants/Constant';
import { appUtil } from '#/core/helpers/appUtil';
import { store } from '#/core/store/store';
import { getAppVersion } from '#/platform/phone';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { type Fields, getSession, withFields } from '#/services/cloud/pageSession';

/** In the international edition the pages speak the user's language. */
const addressOf = (path: string, fields: Fields) => {
  const language = Constant.isIntlVersion() && store.getState().app.nimboAuth?.language;
  return withFields(getS2b2cUrl() + path, language ? { ...fields, lang: language } : fields);
};

const FALLBACK = '/admin/config/productQK';

/** The path that the cloud names for the product tab. It can only lead to another page of the same host. */
const productPath = () => {
  const index: { list?: { url?: unknown }[] } | undefined = store.getState().app.homeData?.productIndex;
  if (!index) return Constant.isIntlVersion() ? '#/caseCenter/create/choose' : FALLBACK;
  const url = index.list?.[0]?.url;
  return typeof url === 'string' && /^[/#]/.test(url) ? url : FALLBACK;
};

const tabPage = (path: string, more: Fields = {}) => {
  const { account, userFlag, key } = getSession();
  const staId = store.getState().app.phoneMac;
  return addressOf(path, { staId, account, userFlag, accessKey: key, pageType: 'tab', isTabWebView: true, ...more });
};

export const tabAddresses = {
  Discovery: () => {
    const { staId } = appUtil._getStaIdAndNimboAuth();
    const { account, userFlag, key } = getSession();
    const { teamMembers, demoList } = store.getState().userCenter;
    const team = (teamMembers as { team?: { companyCode?: string } } | null)?.team;
    return addressOf('/#/contentCenterDiscovery/index', {
      isTabWebView: true,
      userFlag,
      companyCode: team?.companyCode,
      accountId: account,
      accessKey: key,
      staId,
      appVersion: getAppVersion(),
      showCS: !!account && demoList.includes(account),
    });
  },
  Create: () => tabPage(productPath(), { version: getAppVersion() }),
  Scheme: () => tabPage('/#/caseCenter'),
};
