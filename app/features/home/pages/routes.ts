import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteEntry, RouteSet } from '#/core/routes';
import { I18n } from '#/core/text/I18n';

/** The search names it in the language of the moment. */
const found = (screen: RouteEntry['screen'], key: string): RouteEntry => ({
  screen,
  enableSearch: true,
  level: 1,
  get details() {
    return I18n.t(key);
  },
});

/** The application's own pages, in both installer editions. */
export const appPages: RouteSet = {
  Suggestion: { screen: lazyScreen(() => import('./feedback/Suggestion')) },
  Update: { screen: lazyScreen(() => import('./update/Update')) },
  About: { screen: lazyScreen(() => import('./About')) },
  PrivacyStatement: { screen: lazyScreen(() => import('./PrivacyStatement')) },
  Disclaimer: { screen: lazyScreen(() => import('./Disclaimer')) },
  Introduction: { screen: lazyScreen(() => import('./Introduction')) },
  PoeCalculator: { screen: lazyScreen(() => import('./poe/PoeCalculator')) },
  PoeIntroduction: { screen: lazyScreen(() => import('./poe/PoeIntroduction')) },
  PoeJump: { screen: lazyScreen(() => import('./web/PoeJump')) },
  Banner: { screen: lazyScreen(() => import('./web/Banner')) },
  ProductIntroduction: { screen: lazyScreen(() => import('./web/ProductIntroduction')) },
  Nimbo4Activity: { screen: lazyScreen(() => import('./web/Nimbo4Activity')) },
  OvraViewCommon: { screen: lazyScreen(() => import('#/components/web/OvraViewCommon')) },
  ScanQrCode: { screen: lazyScreen(() => import('./scan/ScanQrCode')) },
  Invitation: { screen: lazyScreen(() => import('./share/Invitation')) },
  ShareApp: found(
    lazyScreen(() => import('./share/ShareApp')),
    'share.friends',
  ),
};

/** What the international edition adds or has in another form. */
export const appPagesIntl: RouteSet = {
  GatewayGuidePre: { screen: lazyScreen(() => import('./gatewayGuide/GatewayGuidePre')) },
  GatewayGuide: { screen: lazyScreen(() => import('./gatewayGuide/GatewayGuide')) },
  About: { screen: lazyScreen(() => import('./AboutIntl')) },
  Disclaimer: { screen: lazyScreen(() => import('./DisclaimerIntl')) },
  Feedback: { screen: lazyScreen(() => import('./feedback/Feedback')) },
};

const helpPages: RouteSet = {
  Faq: found(
    lazyScreen(() => import('./help/Faq')),
    'Faq.commonQs',
  ),
  FaqDevice: { screen: lazyScreen(() => import('./help/FaqDevice')) },
  FaqDeviceDeng: { screen: lazyScreen(() => import('./help/FaqDeviceDeng')) },
  SellPoint: { screen: lazyScreen(() => import('./help/SellPoint')) },
  ProjectExperience: found(
    lazyScreen(() => import('./help/ProjectExperience')),
    'knowledge.createNetDemoTitle',
  ),
  Knowledge: { screen: lazyScreen(() => import('./web/Knowledge')) },
  TeachingVideo: { screen: lazyScreen(() => import('./web/TeachingVideo')) },
  GuideVideo: { screen: lazyScreen(() => import('./web/GuideVideo')) },
  OvraDemo: { screen: lazyScreen(() => import('./web/OvraDemo')) },
  TrueNameViewer: { screen: lazyScreen(() => import('./web/TrueNameViewer')) },
  MoreLearn: { screen: lazyScreen(() => import('./help/MoreLearn')) },
};

const learningPage = { screen: lazyScreen(() => import('./web/LearningPage')) };
const learningPages: RouteSet = { LearningTask: learningPage, VideoList: learningPage, FacebookList: learningPage };

export const learningRoutes: ModuleScreenMap = {
  default: { default: {} },
  intl: { default: {}, en: learningPages, zh: learningPages },
};

export const helpRoutes: ModuleScreenMap = { default: { default: helpPages } };
