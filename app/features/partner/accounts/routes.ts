import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { PartnerRoleInfo } from './partnerCalls';
import type { SubAccountRecord } from './subAccounts';

declare module '#/core/navigation' {
  interface Routes {
    /** `roleInfo`: the user's own role. */
    serviceProviderIntl: { roleInfo?: PartnerRoleInfo; title?: string } | undefined;
    StaffListIntl: { title?: string } | undefined;
    StaffAddIntl: undefined;
    staffDetailIntl: { item: SubAccountRecord; title?: string } | undefined;
  }
}

export const subAccountRoutes = {
  default: { default: {} },
  intl: {
    default: {
      serviceProviderIntl: { screen: lazyScreen(() => import('./MasterAccount')) },
      StaffListIntl: { screen: lazyScreen(() => import('./StaffListIntl')) },
      StaffAddIntl: { screen: lazyScreen(() => import('./StaffAddIntl')) },
      staffDetailIntl: { screen: lazyScreen(() => import('./StaffDetailIntl')) },
    },
  },
} satisfies ModuleScreenMap;
