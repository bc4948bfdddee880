import type { Weekday } from '#/core/helpers/weekday';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { ShownRule } from '#/model/clients/aclRules';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { AccessCtrlRule } from '#/services/cloud/accessControl';

type AclTarget = NetworkTarget & {
  /** Has the previous screen read again. `newRule`: one that was added. */
  loadData?: (newRule?: AccessCtrlRule) => void;
};

declare module '#/core/navigation' {
  interface Routes {
    AccessControlIndex: NetworkTarget;
    AclUserList: AclTarget;
    AclRuleList: AclTarget & {
      /** The client. */
      item: AclStaInfo;
      index?: number;
      /** "home": it was opened from a home's page. */
      from?: string;
      editStaNameCb?: (name: string, index?: number) => void;
      /** Renames the client, if its name is not only stored in the cloud. */
      saveName?: (name: string) => Promise<void>;
      /** Called when the screen closes. */
      onLoadCb?: () => void;
      /** Called with the client's rules when they are read, and when the screen closes. */
      onGuardLoadCb?: (rules: ShownRule[]) => void;
    };
    AclRule: AclTarget & {
      type: 'add' | 'edit';
      staInfo: AclStaInfo;
      /** The rule that is edited. */
      ruleInfo?: ShownRule;
      /** The initial values of a new rule. */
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
