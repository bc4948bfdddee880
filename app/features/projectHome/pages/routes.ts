import { lazyScreen } from '#/core/lazyScreen';
import { type ModuleScreenMap, type RouteSet, searchable } from '#/core/routes';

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
  H5KitDemo: { screen: lazyScreen(() => import('#/components/demo/WebPageDemo')) },
  ScanQrCode: { screen: lazyScreen(() => import('./scan/ScanQrCode')) },
  Invitation: { screen: lazyScreen(() => import('./share/Invitation')) },
  ShareApp: searchable(
    'share.friends',
    lazyScreen(() => import('./share/ShareApp')),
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
  Faq: searchable(
    'Faq.commonQs',
    lazyScreen(() => import('./help/Faq')),
  ),
  FaqDevice: { screen: lazyScreen(() => import('./help/FaqDevice')) },
  FaqDeviceDeng: { screen: lazyScreen(() => import('./help/FaqDeviceDeng')) },
  SellPoint: { screen: lazyScreen(() => import('./help/SellPoint')) },
  ProjectExperience: searchable(
    'knowledge.createNetDemoTitle',
    lazyScreen(() => import('./help/ProjectExperience')),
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
