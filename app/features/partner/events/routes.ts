import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { ScheduleTypeEntry } from './eventCalls';
import type { ShownSchedule } from './eventTimes';

/** An organiser whose events the user looks at. */
export type VadUserInfo = {
  vadUserId?: string;
  vadCountry?: string;
  vadCompany?: string;
  /** 1 distributor, 2 sub-account, 3 customer engineer, 4 sales. */
  type?: number;
  /** His role in the user's company. */
  teamRole?: string;
  fullName?: string;
  phone?: string;
};

/** The user's rights, if another screen has read them. */
type Rights = { isCseUser?: boolean; hasRightsToPublic?: boolean };

type ListParams = (Rights & { vadUserInfo?: VadUserInfo }) | undefined;

/** `refresh` runs once something was saved or deleted. */
type FormParams =
  | (Rights & { edit?: boolean; item?: ShownSchedule; refresh?: () => void; scheduleType?: ScheduleTypeEntry[] })
  | undefined;

/** `base64`: the picture of the code, as a data URL. */
type CodeParams = { base64?: string; activityType?: number; typeName?: string; workshopCode?: string } | undefined;

declare module '#/core/navigation' {
  interface Routes {
    WorkshopList: ListParams;
    WorkshopListFromVADList: ListParams;
    TavrinList: ListParams;
    /** `isVad`: the user belongs to a distributor. */
    VADList: { isCseUser?: boolean; isVad?: boolean } | undefined;
    CreateWorkshop: FormParams;
    EditWorkshop: FormParams;
    EditTavrin: FormParams;
    QRCode: CodeParams;
    WorkshopQRCode: CodeParams;
    QRCodeTavrin: object | undefined;
    WorkshopIntro: undefined;
    /** Without `vadUserId` it is the user's own event. `vadWorkshopList`: the user can only look at it. */
    ScheduleStatistics:
      | (Rights & {
          /** The tab that opens first, if not the overview. */
          list?: 'enrolment' | 'attendance';
          name?: string;
          workshopCode: string;
          item?: ShownSchedule;
          vadUserId?: string;
          isPublish?: boolean;
          vadWorkshopList?: boolean;
          scheduleType?: ScheduleTypeEntry[];
        })
      | undefined;
    ScheduleStatisticsTavrin: { vadUserId?: string; name?: string } | undefined;
    EditAttendance: { workshopCode: string } | undefined;
  }
}

const codePage = { screen: lazyScreen(() => import('./code/EventCodePage')) };

export const workshopRoutes = {
  default: { default: {} },
  intl: {
    default: {
      WorkshopList: { screen: lazyScreen(() => import('./lists/WorkshopList')) },
      WorkshopListFromVADList: { screen: lazyScreen(() => import('./lists/WorkshopListFromVADList')) },
      TavrinList: { screen: lazyScreen(() => import('./lists/TavrinList')) },
      VADList: { screen: lazyScreen(() => import('./lists/VADList')) },
      CreateWorkshop: { screen: lazyScreen(() => import('./form/CreateWorkshop')) },
      EditWorkshop: { screen: lazyScreen(() => import('./form/EditWorkshop')) },
      EditTavrin: { screen: lazyScreen(() => import('./form/EditTavrin')) },
      QRCode: codePage,
      WorkshopQRCode: codePage,
      QRCodeTavrin: { screen: lazyScreen(() => import('./code/QRCodeTavrin')) },
      WorkshopIntro: { screen: lazyScreen(() => import('./code/WorkshopIntro')) },
      ScheduleStatistics: { screen: lazyScreen(() => import('./attendance/ScheduleStatistics')) },
      ScheduleStatisticsTavrin: { screen: lazyScreen(() => import('./attendance/ScheduleStatisticsTavrin')) },
      EditAttendance: { screen: lazyScreen(() => import('./attendance/EditAttendance')) },
    },
  },
} satisfies ModuleScreenMap;
