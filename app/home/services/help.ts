import type { IconName } from '#/components/icon/Iconfont';
import { addressOf, type Banner } from '#/components/web/banner';
import { Colors } from '#/core/constants/Colors';
import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import { push } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getAppVersion } from '#/platform/phone';
import { getSession, withFields } from '#/services/cloud/pageSession';
import { getWebPages } from '#/services/cloud/webPages';

const loginState = () => ({ isLogin: !!store.getState().app.nimboAuth });

const filmPage = () =>
  withFields(getWebPages().helpFilm, {
    type: 'usehelp',
    route: 'videoCommonPlay',
    hideShareAndSwiper: true,
    canShare: true,
    isTabWebView: false,
  });

/** The login is behind the "#", because that part isn't sent to the host. */
const guidePage = () => {
  const { account, userFlag, key } = getSession();
  const { team } = (store.getState().userCenter.teamMembers ?? {}) as { team?: { companyCode?: string } };
  return withFields(`${Urls.s2b2c}/#/korimoo/index`, {
    isTabWebView: false,
    userFlag,
    companyCode: team?.companyCode,
    accountId: account,
    accessKey: key,
    staId: appUtil._getStaIdAndNimboAuth().staId,
    appVersion: getAppVersion(),
    appTypeKey: 'korimoo',
  });
};

/** A line of the tab that opens a page on the web. */
type Help = {
  key: string;
  icon: IconName;
  color: string;
  event: keyof typeof eventRecords;
  address: () => string;
};

/** Their names and notes are texts of `homeService`. */
export const helpItems = [
  { key: 'movrel', icon: 'play-circle', color: Colors.primary5, event: 'evClickServiceMovrel', address: filmPage },
  { key: 'tesdan', icon: 'lightbulb', color: Colors.warning5, event: 'evClickServiceTesdan', address: guidePage },
  {
    key: 'onlineMall',
    icon: 'shopping',
    color: Colors.success5,
    event: 'evClickServiceOnlineMall',
    address: () => getWebPages().shop,
  },
] as const satisfies Help[];

export const onHelpToolPress = ({ key, event, address }: (typeof helpItems)[number]) => {
  trackEvent(eventRecords[event], loginState());
  push('OvraViewCommon', { title: I18n.t(`homeService.${key}`), url: address() });
};

/** The `index` of the banner that leads to the maker's shop. */
export const SHOP_BANNER = 999;

/** Opens the banner's page, or the shop if there is no banner. */
export const openBanner = (banner?: Banner) => {
  if (banner && banner.index !== SHOP_BANNER) {
    trackEvent(eventRecords.evClickServiceBanner, loginState(), banner);
    push('OvraViewCommon', { title: banner.title, url: addressOf(banner.url ?? '') });
    return;
  }
  const title = I18n.t('homeService.onlineMall');
  const url = getWebPages().shop;
  trackEvent(eventRecords.evClickServiceBanner, { ...loginState(), url, index: SHOP_BANNER, title });
  push('OvraViewCommon', { title, url });
};
