import type { Weekday } from '#/core/helpers/weekday';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { ShownRule } from '#/model/clients/aclRules';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { AccessCtrlRule } from '#/services/cloud/accessControl';

type Owner = {
  network: NetworkRecord;
  fromNimbo: boolean;
  /** Has the screen before look again. A new rule comes along. */
  loadData?: (added?: AccessCtrlRule) => void;
};

declare module '#/core/navigation' {
  interface Routes {
    AccessControlIndex: { network: NetworkRecord; fromNimbo: boolean };
    AclUserList: Owner;
    AclRuleList: Owner & {
      /** The client. */
      item: AclStaInfo;
      index?: number;
      /** "home": it was opened from a home's page. */
      from?: string;
      editStaNameCb?: (name: string, index?: number) => void;
      /** Renames the client, if its name stands elsewhere than in the cloud, too. */
      saveName?: (name: string) => Promise<void>;
      /** Both are called when the screen is left; the second one with the client's rules, and whenever they are read. */
      onLoadCb?: () => void;
      onGuardLoadCb?: (rules: ShownRule[]) => void;
    };
    AclRule: Owner & {
      type: 'add' | 'edit';
      staInfo: AclStaInfo;
      /** The rule that is edited. */
      ruleInfo?: ShownRule;
      /** The client's rules as they were read with it. */
      known?: ShownRule[];
      /** What a new rule begins with. */
      proposal?: { days: Weekday[]; start: string; end: string };
    };
  }
}

export const aclRoutes = {
  default: {
    default: {
      AccessControlIndex: { screen: lazyScreen(() => import('./AccessControlIndex')) },
      AclUserList: { screen: lazyScreen(() => import('./AclUserList')) },
      AclRuleList: { screen: lazyScreen(() => import('./AclRuleList')) },
      AclRule: { screen: lazyScreen(() => import('./AclRule')) },
    },
  },
} satisfies ModuleScreenMap;
