import type { VpnBaseArgs } from '#/core/helpers/checkVpnBaseArgs';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VpnAccounts, VpnLan } from '#/model/vpn/remoteAccess';
import type { VpnConfig } from '#/services/cloud/vpn';
import type { RouterPort } from '#/services/device/kov/portPanel';

/** `wanConfig`: the Internet lines that are up. `loadData` hears that something has changed. */
type Router = { network: NetworkRecord; wanConfig: RouterPort[]; lanConfig: VpnLan[]; loadData?: () => void };
/** What happens to the users who are shown. */
export type ChangeUsers = (change: (accounts: VpnAccounts) => VpnAccounts) => void;

type Users = { accountMap: VpnAccounts; maxAccountNum: number };

declare module '#/core/navigation' {
  interface Routes {
    VpnGuide: { network: NetworkRecord };
    /** `isEdit`: it is in use already, with the settings `vpnBaseInfo`. */
    VpnConfig: Router & Users & { fromNimbo?: boolean; isEdit?: boolean; vpnBaseInfo?: VpnBaseArgs };
    VpnBaseConfig: Router & { vpnConfig: Partial<VpnConfig> };
    /** `refreshFunc` hears how the users have changed. */
    VpnAddAccount: Users & {
      network: NetworkRecord;
      fromNimbo?: boolean;
      serverInfo: { ip: string; secretKey: string };
      refreshFunc?: ChangeUsers;
    };
    VpnTerminalGuide: undefined;
  }
}

export const vpnRoutes = {
  default: {
    default: {
      VpnGuide: { screen: lazyScreen(() => import('./VpnGuide')) },
      VpnConfig: { screen: lazyScreen(() => import('./VpnConfig')) },
      VpnBaseConfig: { screen: lazyScreen(() => import('./VpnBaseConfig')) },
      VpnAddAccount: { screen: lazyScreen(() => import('./VpnAddAccount')) },
      VpnTerminalGuide: { screen: lazyScreen(() => import('./VpnTerminalGuide')) },
    },
  },
} satisfies ModuleScreenMap;
