import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { PartnerCoupon, PartnerRoleInfo } from '../accounts/partnerCalls';

/** For a page of the cloud with offers. By default it gets the data of the signed-in user. */
type Marketing = { userFlag?: string; phone?: string } | undefined;

type QuestionnaireParams = {
  workshopCode: string;
  /** The event's kind. */
  type?: number;
  roleInfo?: Partial<PartnerRoleInfo>;
  /** Gets the role back when the screen is left. */
  setRoleInfo?: (roleInfo: Partial<PartnerRoleInfo>) => void;
  /** Runs with the code when the screen closes. */
  refresh?: (workshopCode: string) => void;
  fetchCouponCount?: () => void;
};

declare module '#/core/navigation' {
  interface Routes {
    ActivityForGetAp: Marketing;
    ActivityForGetApTictet: Marketing;
    /** `onPressScan`: opens the help. */
    IntegralDetail: { onPressScan?: (what: string) => void } | undefined;
    CheckQRCode: { roleInfo?: Partial<PartnerRoleInfo> | ''; workshopCode?: string } | undefined;
    /** `type` is set if the user has just entered the event's code, not if he looks at an earlier check-in. */
    Schedule:
      | {
          workshopCode: string;
          type?: number;
          refresh?: () => void;
          roleInfo?: Partial<PartnerRoleInfo>;
          /** Opens or closes the camera of the screen below. */
          onBack?: (isOpen: boolean) => void;
        }
      | undefined;
    Questionnaire: QuestionnaireParams | undefined;
    QuestionnaireTavrin: QuestionnaireParams | undefined;
    GetCoupon:
      | ({ coupon: PartnerCoupon } & Pick<QuestionnaireParams, 'refresh' | 'fetchCouponCount' | 'workshopCode'>)
      | undefined;
  }
}

/** Pages around points and offers, in every edition. */
export const activityRoutes = {
  default: {
    default: {
      ActivityForGetAp: { screen: lazyScreen(() => import('./marketing/MarketingPage')) },
      ActivityForGetApTictet: { screen: lazyScreen(() => import('./marketing/MarketingPage')) },
      IntegralDetail: { screen: lazyScreen(() => import('./marketing/IntegralDetail')) },
    },
  },
} satisfies ModuleScreenMap;

export const checkInRoutes = {
  default: { default: {} },
  intl: {
    default: {
      CheckQRCode: { screen: lazyScreen(() => import('./CheckQRCode')) },
      Schedule: { screen: lazyScreen(() => import('./Schedule')) },
      Questionnaire: { screen: lazyScreen(() => import('./Questionnaire')) },
      QuestionnaireTavrin: { screen: lazyScreen(() => import('./Questionnaire')) },
      GetCoupon: { screen: lazyScreen(() => import('./GetCoupon')) },
    },
  },
} satisfies ModuleScreenMap;
