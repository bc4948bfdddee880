import type { VpnBaseArgs } from '#/core/helpers/checkVpnBaseArgs';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VpnAccounts, VpnLan } from '#/model/vpn/remoteAccess';
import type { VpnConfig } from '#/services/cloud/vpn';
import type { RouterPort } from '#/services/device/kov/portPanel';

/** `wanConfig`: the Internet lines that are up. */
type Router = { network: NetworkRecord; wanConfig: RouterPort[]; lanConfig: VpnLan[] };
/** What happens to the users who are shown. */
export type ChangeUsers = (change: (accounts: VpnAccounts) => VpnAccounts) => void;

type Users = { accountMap: VpnAccounts; maxAccountNum: number };

declare module '#/core/navigation' {
  interface Routes {
    VpnGuide: { network: NetworkRecord };
    /** `isEdit`: it is in use already, with the settings `vpnBaseInfo`. `loadData` hears that something has changed. */
    VpnConfig: Router &
      Users & { fromNimbo?: boolean; isEdit?: boolean; vpnBaseInfo?: VpnBaseArgs; loadData?: () => void };
    /** `onSaved` hears what users need from now on. */
    VpnBaseConfig: Router & { vpnConfig: Partial<VpnConfig>; onSaved: (info: VpnBaseArgs) => void };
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
