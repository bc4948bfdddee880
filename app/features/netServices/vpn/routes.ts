import type { VpnBaseArgs } from '#/core/helpers/checkVpnBaseArgs';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { VpnAccounts, VpnLan } from '#/model/vpn/remoteAccess';
import type { VpnConfig } from '#/services/cloud/vpn';
import type { RouterPort } from '#/services/device/kov/portPanel';

/** `wanConfig`: the Internet lines that are up. */
type Router = { network: NetworkRecord; wanConfig: RouterPort[]; lanConfig: VpnLan[] };
/** Changes the users that are shown. */
export type ChangeUsers = (change: (accounts: VpnAccounts) => VpnAccounts) => void;

type Users = { accountMap: VpnAccounts; maxAccountNum: number };

declare module '#/core/navigation' {
  interface Routes {
    VpnGuide: { network: NetworkRecord };
    /** `isEdit`: the VPN is on already, with the settings `vpnBaseInfo`. `loadData` runs after each change. */
    VpnConfig: Router &
      Users & { fromNimbo?: boolean; isEdit?: boolean; vpnBaseInfo?: VpnBaseArgs; loadData?: () => void };
    /** `onSaved` gets the new settings. */
    VpnBaseConfig: Router & { vpnConfig: Partial<VpnConfig>; onSaved: (info: VpnBaseArgs) => void };
    /** `refreshFunc` gets each change of the users. */
    VpnAddAccount: Users &
      NetworkParams & {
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
