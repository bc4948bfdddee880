import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkParams } from '#/model/store/NetworkTarget';

type GuardPage = NetworkParams & {
  /** The client to show first. */
  staInfo?: AclStaInfo;
  /** "staInfo": it was opened from that client's page, and leads back there. */
  source?: string;
};

declare module '#/core/navigation' {
  interface Routes {
    GuardOpenTips: NetworkParams;
    Guard: GuardPage;
    GuardOld: GuardPage;
    GuardStaList: NetworkParams;
    /** `mac`: the client. */
    WebsiteIntercept: NetworkParams & { mac: string };
    AddWebsite: NetworkParams & { mac: string };
  }
}

/** Shows less for routers that only store offline times. */
const guardPage = { screen: lazyScreen(() => import('./GuardPage')) };

export const guardRoutes = {
  default: {
    default: {
      GuardOpenTips: { screen: lazyScreen(() => import('./GuardOpenTips')) },
      Guard: guardPage,
      GuardOld: guardPage,
      GuardStaList: { screen: lazyScreen(() => import('./GuardStaList')) },
      WebsiteIntercept: { screen: lazyScreen(() => import('./websites/WebsiteIntercept')) },
      AddWebsite: { screen: lazyScreen(() => import('./websites/AddWebsite')) },
    },
  },
} satisfies ModuleScreenMap;
