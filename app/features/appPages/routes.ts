import type { StackEntry } from '#/components/header/stackEntries';
import type { WebPageParams } from '#/components/web/OvraViewCommon';
import { lazyScreen } from '#/core/lazyScreen';
import { type ModuleScreenMap, type RouteSet, searchable } from '#/core/routes';
import type { ReportedNetwork } from './feedback/feedbackForm';

declare module '#/core/navigation' {
  interface Routes {
    Suggestion: { useCache?: boolean; network?: ReportedNetwork } | undefined;
    Update: { beta?: boolean } | undefined;
    About: undefined;
    PrivacyStatement: undefined;
    Disclaimer: undefined;
    Licences: undefined;
    Licence: { name: string };
    PoeCalculator: undefined;
    PoeIntroduction: undefined;
    PoeJump: { url: string };
    Banner: undefined;
    ProductIntroduction: { title?: string; headRightOptions?: StackEntry[]; showLeftButton?: boolean } | undefined;
    Nimbo4Activity: { url: string; title?: string };
    OvraViewCommon: WebPageParams;
    H5KitDemo: undefined;
    ScanQrCode: undefined;
    Invitation: undefined;
    ShareApp: undefined;
    GatewayGuidePre: undefined;
    GatewayGuide: undefined;
    Feedback: undefined;
    /** `index`: the question to show first. `fromPage`: the page that opened it, for the analytics. */
    Faq: { index?: number; fromPage?: string } | undefined;
    FaqDevice:
      | {
          /** The question to show first. */
          index?: number;
          /** Searches again in the Wi-Fi of this name. */
          onRefreshFunc?: (ssid: string) => void;
        }
      | undefined;
    FaqDeviceDeng: undefined;
    SellPoint: undefined;
    ProjectExperience: undefined;
    TryNetDemo: undefined;
    Knowledge: undefined;
    TeachingVideo: undefined;
    GuideVideo: undefined;
    OvraDemo: undefined;
    TrueNameViewer: undefined;
    MoreLearn: undefined;
    LearningTask: undefined;
    VideoList: undefined;
    FacebookList: undefined;
  }
}

const experience = lazyScreen(() => import('./help/ProjectExperience'));

const pages = {
  Suggestion: { screen: lazyScreen(() => import('./feedback/Suggestion')) },
  Update: { screen: lazyScreen(() => import('./update/Update')) },
  About: { screen: lazyScreen(() => import('./About')) },
  PrivacyStatement: { screen: lazyScreen(() => import('./PrivacyStatement')) },
  Disclaimer: { screen: lazyScreen(() => import('./Disclaimer')) },
  Licences: { screen: lazyScreen(() => import('./Licences')) },
  Licence: { screen: lazyScreen(() => import('./Licence')) },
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
  Faq: searchable(
    'Faq.commonQs',
    lazyScreen(() => import('./help/Faq')),
  ),
  FaqDevice: { screen: lazyScreen(() => import('./help/FaqDevice')) },
  FaqDeviceDeng: { screen: lazyScreen(() => import('./help/FaqDeviceDeng')) },
  SellPoint: { screen: lazyScreen(() => import('./help/SellPoint')) },
  ProjectExperience: searchable('knowledge.createNetDemoTitle', experience),
  TryNetDemo: { screen: experience },
  Knowledge: { screen: lazyScreen(() => import('./web/Knowledge')) },
  TeachingVideo: { screen: lazyScreen(() => import('./web/TeachingVideo')) },
  GuideVideo: { screen: lazyScreen(() => import('./web/GuideVideo')) },
  OvraDemo: { screen: lazyScreen(() => import('./web/OvraDemo')) },
  TrueNameViewer: { screen: lazyScreen(() => import('./web/TrueNameViewer')) },
  MoreLearn: { screen: lazyScreen(() => import('./help/MoreLearn')) },
} satisfies RouteSet;

const learningPage = { screen: lazyScreen(() => import('./web/LearningPage')) };

/** Pages that only the international edition has, or has in another form. */
const pagesIntl = {
  GatewayGuidePre: { screen: lazyScreen(() => import('./gatewayGuide/GatewayGuidePre')) },
  GatewayGuide: { screen: lazyScreen(() => import('./gatewayGuide/GatewayGuide')) },
  About: { screen: lazyScreen(() => import('./AboutIntl')) },
  Disclaimer: { screen: lazyScreen(() => import('./DisclaimerIntl')) },
  Feedback: { screen: lazyScreen(() => import('./feedback/Feedback')) },
  LearningTask: learningPage,
  VideoList: learningPage,
  FacebookList: learningPage,
} satisfies RouteSet;

/** The application's own pages, for installers. */
export const appPagesRoutes = {
  default: { default: pages },
  intl: { default: pages, en: pagesIntl, zh: pagesIntl },
} satisfies ModuleScreenMap;
