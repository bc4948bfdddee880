/*
 * Declares which parameters the screens of the partner programme take, and maps each route name to
 * a screen that is imported lazily. The names in both places must agree, since navigation is typed
 * by the first and finds its screen by the second.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { PartnerRoleInfo } from '../accounts/partnerCalls';
import type { PartnerApplication } from './register/application';
import type { RegisteredPartner } from './review/registeredPartners';

/** `routeName`: where the way back leads. */
type Opened = { routeName?: string };

/**
 * Merges these routes into the navigation module's own `Routes` interface. Where `undefined` is
 * allowed, a screen can be opened without parameters and has to cope with that.
 */
declare module '#/core/navigation' {
  interface Routes {
    PartnerProgramme: undefined;
    /** `partnerData`: the earlier application; without it the screen reads it. */
    PartnerRegister: (Opened & { partnerData?: PartnerApplication }) | undefined;
    /** "End": the application is approved. */
    PartnerRegisterSucc: (Opened & { partnerState?: string }) | undefined;
    PartnerMng: undefined;
    ReviewPartner: { roleInfo: PartnerRoleInfo; item: RegisteredPartner; refresh?: () => void } | undefined;
    BindSales: { roleInfo?: PartnerRoleInfo; routeName?: string } | undefined;
    CouponList: undefined;
  }
}

/**
 * `satisfies` checks the map against `ModuleScreenMap` but keeps its exact type.
 */
export const partnerRoutes = {
  default: { default: {} },
  intl: {
    default: {
      PartnerProgramme: { screen: lazyScreen(() => import('./PartnerProgramme')) },
      PartnerRegister: { screen: lazyScreen(() => import('./register/PartnerRegister')) },
      PartnerRegisterSucc: { screen: lazyScreen(() => import('./register/PartnerRegisterSucc')) },
      PartnerMng: { screen: lazyScreen(() => import('./review/PartnerMng')) },
      ReviewPartner: { screen: lazyScreen(() => import('./review/ReviewPartner')) },
      BindSales: { screen: lazyScreen(() => import('./sales/BindSales')) },
      CouponList: { screen: lazyScreen(() => import('./coupons/CouponList')) },
    },
  },
} satisfies ModuleScreenMap;
