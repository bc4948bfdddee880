import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { Answer } from '#/features/account';
import { type CloudRequest, cloudCall, route, send, UPLOAD_TIMEOUT_MS } from '#/services/cloud/cloudCall';

// Events of the partner programme: workshops, and events where branded kits are handed out.

const paths = Urls.nimbo4Path;

const TIMEOUT_MS = 8000;

export type EventFamily = 'workshop' | 'tavrin';

/** The kind of the branded kit's events. */
export const KIT_KIND = 6;

/** One event. Times are milliseconds. */
export type WorkshopSchedule = {
  /** What visitors enter to check in. */
  workshopCode: string;
  theme: string;
  description: string;
  releaseTime: number;
  finnishTime: number;
  /** The `type` of a kind. */
  activityType: number;
  /** 1: a public online meeting. */
  publicMeeting?: number;
  meetingLink?: string;
};

/** An event as it is written. Without the right to publish, it lacks the fields of the online meeting. */
export type ScheduleBody = Omit<WorkshopSchedule, 'workshopCode'> & { userId: string; workshopCode?: string };

/** A kind of event. */
export type ScheduleTypeEntry = {
  type: number;
  name: string;
  commonType: EventFamily;
  /** The folder with the questions for its visitors. */
  dir: string;
};

/** The account by which the partner services know the user. */
export const ownAccount = (): string => store.getState().app.nimboAuth?.account ?? '';

const read = <R>(path: string): CloudRequest<R> => ({
  via: 'proxyIntl',
  method: 'GET',
  route: path,
  timeout: TIMEOUT_MS,
});
const write = <R = object>(path: string, data: object, method: 'POST' | 'PUT' = 'POST'): CloudRequest<R> => ({
  via: 'proxyIntl',
  method,
  route: path,
  data,
  timeout: TIMEOUT_MS,
});

/** Returns the kinds in the cloud's order, or none if they can't be read. */
export const getScheduleType = async (): Promise<ScheduleTypeEntry[]> => {
  try {
    const { code, data } = await send<{ data: ScheduleTypeEntry[] }>({
      via: 'directIntl',
      method: 'GET',
      route: Urls.nimboPath.getScheduleType,
    });
    return code === 0 && Array.isArray(data) ? data : [];
  } catch (error) {
    console.log('kinds of events not read', error);
    toast.showCenterTips(I18n.t('Workshop.getScheduleTypeFailed'));
    return [];
  }
};

type ScheduleList = {
  data: WorkshopSchedule[];
  /** The number of visitors of all events. */
  punchUserCount: number;
  /** The number of events that had visitors. */
  valuableMeetingCount: number;
};
export const getScheduleList = cloudCall((userId: string, family: EventFamily) =>
  read<ScheduleList>(paths.getScheduleList(userId, family)),
);

/** `qrcodeBase64`: the picture of the new event's code, as a data URL. */
export const produceWorkshop = cloudCall((body: ScheduleBody) =>
  write<{ qrcodeBase64: string; meetingCode: string }>(paths.produceWorkshop, body),
);

/** Refuses if another event is at the same time, for example. The user may save the event all the same. */
export const checkWorkshopInfo = cloudCall((body: ScheduleBody) => write(paths.checkWorkshopInfo, body));

export const updateWorkshop = cloudCall((body: ScheduleBody) => write(paths.updateWorkshop, body, 'PUT'));

/** The picture of an event's code, as a data URL. */
export const getWorkshopCode = cloudCall(
  (workshopCode: string): CloudRequest<{ data: string }> => ({
    via: 'proxyIntl',
    method: 'GET',
    route: paths.getWorkshopCode(workshopCode),
  }),
);

export const deleteWorkshop = cloudCall(
  (workshopCode: string): CloudRequest => ({
    via: 'proxyIntl',
    method: 'DELETE',
    route: paths.deleteWorkshop(workshopCode, ownAccount()),
  }),
);

/** Whether a distributor may publish events. */
export const checkPublishRight = cloudCall((userId: string) =>
  read<{ enablePublish: boolean }>(route`/service/api/workshop/release/vadpublish/check?userId=${userId}`),
);

/** An organiser of events. */
type VadUser = {
  vadUserId: string;
  vadCountry: string;
  vadCompany: string;
  /** 1 distributor, 2 sub-account, 3 customer engineer, 4 sales. */
  type: number;
};
export const getVadUsers = cloudCall(() => read<{ data: VadUser[] }>(paths.getVadUsers(ownAccount())));

// Visitors. Pages count from 1.

export type AttendanceEntry = { userId: string; punchTime: number; couponCode?: string };
export const getScheduleStatistics = cloudCall(
  (userId: string, workshopCode: string, pageSize: number, pageIndex: number) =>
    read<{ count: number; data: AttendanceEntry[] }>(
      paths.getScheduleStatistics(userId, workshopCode, pageSize, pageIndex),
    ),
);

/** `name`: the person's company. */
export type EnrolmentEntry = { email: string; name: string; phone: string; createTime: number };
export const getEnrollmentCode = cloudCall((workshopCode: string) =>
  read<{ count: number; data: EnrolmentEntry[] }>(paths.getEnrollmentCode(workshopCode)),
);

/** Mails the list of registrations to the user. */
export const sendUserListByEmail = cloudCall((workshopCode: string) =>
  write(paths.sendUserListByEmail, { workshopCode }),
);

type KitAttendanceEntry = { userId: string; createTime: number };
export const getTavrinStatistics = cloudCall((userId: string, pageSize: number, pageIndex: number) =>
  read<{ count: number; data: KitAttendanceEntry[] }>(paths.getTavrinStatistics(userId, pageSize, pageIndex)),
);
export const getTavrinPeriodCount = cloudCall((userId: string, from: number, to: number) =>
  read<{ count: number }>(paths.getTavrinPeriodCount(userId, from, to)),
);

/** Fields `workshopCode`, `location`, `score` and the files `pictures`. */
export const uploadAttendance = cloudCall(
  (form: FormData): CloudRequest => ({
    via: 'nimbo4Intl',
    method: 'POST',
    route: paths.uploadAttendance,
    data: form,
    wait: UPLOAD_TIMEOUT_MS,
  }),
);

// Checking in.

/** One of the user's own check-ins. */
export type AttendanceLogEntry = { id: number; theme: string; type: number; createTime: number; workshopCode: string };
export const getAttendanceLog = cloudCall(() =>
  read<{ data: AttendanceLogEntry[] }>(paths.getAttendanceLog(ownAccount())),
);

/** `type`: the event's kind. */
export const checkQRCodeState = cloudCall((workshopCode: string) =>
  read<{ data: { type: number } }>(paths.checkQRCodeState(workshopCode)),
);

/** The questions for visitors. The caller defines the types. */
export const getWorkshopQDir = <Questions, Score>(language: string, dir: string) =>
  cloudCall(
    (): CloudRequest<{ data: { data: Questions; score: Score } }> => ({
      via: 'directIntl',
      method: 'GET',
      route: Urls.nimboPath.getWorkshopQDir(language, dir),
    }),
  )();

/** What all answers to a survey begin with. `position`: what the visitor does in his company. */
type Visitor = {
  userId: string;
  accountId: number | string;
  company: Answer;
  position: Answer;
  workshopCode: string;
};

export const postWorkshopSurvey = cloudCall((survey: Visitor & { data: object }) =>
  write(paths.postWorkshopSurvey, survey),
);

export type CheckIn = Visitor & { tenantId?: number; punchPercent: number; evaluation: number; location: string };

/** Checks the user in. `coupon`: what he wins. */
export const punchIn = <Coupon>(record: CheckIn) =>
  cloudCall((): CloudRequest<{ coupon: Coupon[] }> => {
    const data = new FormData();
    data.append('punch', JSON.stringify(record));
    return { via: 'nimbo4Intl', method: 'POST', route: paths.punch, data, wait: TIMEOUT_MS };
  })();
