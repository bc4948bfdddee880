import { lazy } from 'react';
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
  Suggestion: { screen: lazy(() => import('./feedback/Suggestion')) },
  Update: { screen: lazy(() => import('./update/Update')) },
  About: { screen: lazy(() => import('./About')) },
  PrivacyStatement: { screen: lazy(() => import('./PrivacyStatement')) },
  Disclaimer: { screen: lazy(() => import('./Disclaimer')) },
  Introduction: { screen: lazy(() => import('./Introduction')) },
  PoeCalculator: { screen: lazy(() => import('./poe/PoeCalculator')) },
  PoeIntroduction: { screen: lazy(() => import('./poe/PoeIntroduction')) },
  PoeJump: { screen: lazy(() => import('./web/PoeJump')) },
  Banner: { screen: lazy(() => import('./web/Banner')) },
  ProductIntroduction: { screen: lazy(() => import('./web/ProductIntroduction')) },
  Nimbo4Activity: { screen: lazy(() => import('./web/Nimbo4Activity')) },
  OvraViewCommon: { screen: lazy(() => import('#/components/web/OvraViewCommon')) },
  ScanQrCode: { screen: lazy(() => import('./scan/ScanQrCode')) },
  Invitation: { screen: lazy(() => import('./share/Invitation')) },
  ShareApp: found(
    lazy(() => import('./share/ShareApp')),
    'share.friends',
  ),
};

/** What the international edition adds or has in another form. */
export const appPagesIntl: RouteSet = {
  GatewayGuidePre: { screen: lazy(() => import('./gatewayGuide/GatewayGuidePre')) },
  GatewayGuide: { screen: lazy(() => import('./gatewayGuide/GatewayGuide')) },
  About: { screen: lazy(() => import('./AboutIntl')) },
  Disclaimer: { screen: lazy(() => import('./DisclaimerIntl')) },
  Feedback: { screen: lazy(() => import('./feedback/Feedback')) },
};

const helpPages: RouteSet = {
  Faq: found(
    lazy(() => import('./help/Faq')),
    'Faq.commonQs',
  ),
  FaqDevice: { screen: lazy(() => import('./help/FaqDevice')) },
  FaqDeviceDeng: { screen: lazy(() => import('./help/FaqDeviceDeng')) },
  SellPoint: { screen: lazy(() => import('./help/SellPoint')) },
  ProjectExperience: found(
    lazy(() => import('./help/ProjectExperience')),
    'knowledge.createNetDemoTitle',
  ),
  Knowledge: { screen: lazy(() => import('./web/Knowledge')) },
  TeachingVideo: { screen: lazy(() => import('./web/TeachingVideo')) },
  GuideVideo: { screen: lazy(() => import('./web/GuideVideo')) },
  OvraDemo: { screen: lazy(() => import('./web/OvraDemo')) },
  TrueNameViewer: { screen: lazy(() => import('./web/TrueNameViewer')) },
  MoreLearn: { screen: lazy(() => import('./help/MoreLearn')) },
};

const learningPage = { screen: lazy(() => import('./web/LearningPage')) };
const learningPages: RouteSet = { LearningTask: learningPage, VideoList: learningPage, FacebookList: learningPage };

export const learningRoutes: ModuleScreenMap = {
  default: { default: {} },
  intl: { default: {}, en: learningPages, zh: learningPages },
};

export const helpRoutes: ModuleScreenMap = { default: { default: helpPages } };
