import { formatTimezoneTime } from '#/core/helpers/timezone';
import { checkUrl } from '#/core/helpers/validate';
import { ownAccount, type ScheduleBody } from '../eventCalls';
import { momentOf, type ShownSchedule, userZone } from '../eventTimes';

/** The times are in the user's time zone. */
export type EventForm = {
  theme: string;
  description: string;
  date: string;
  from: string;
  to: string;
  activityType: number;
  isPublic: boolean;
  meetingLink: string;
};

/** Events where branded kits are handed out last a hundred years. */
const KIT_DURATION_MS = 3153600000000;
/** Their form has no field for a description. */
export const KIT_DESCRIPTION = 'Tolvar tavrin';

const TWO_HOURS = 7200000;

/** Returns the form for a new event, which begins now. */
export const newForm = (activityType = 0, description = ''): EventForm => {
  const now = Date.now();
  const { date, time } = formatTimezoneTime(now, userZone());
  const later = formatTimezoneTime(now + TWO_HOURS, userZone()).time;
  // An event ends on the day on which it begins.
  const to = later > time ? later : '23:59';
  return { theme: '', description, date, from: time, to, activityType, isPublic: false, meetingLink: '' };
};

/** Returns the form that shows an event. */
export const formOf = ({ publicMeeting, meetingLink = '', ...event }: ShownSchedule, isKit = false): EventForm => {
  const { theme, description, date, from, to, activityType } = event;
  return {
    theme,
    description: isKit ? KIT_DESCRIPTION : description,
    date,
    from,
    to,
    activityType,
    isPublic: publicMeeting === 1,
    meetingLink: meetingLink ?? '',
  };
};

/** Fields that are changed together: a new start may not fit another phone's end. */
const fieldGroups: (keyof EventForm)[][] = [
  ['theme'],
  ['description'],
  ['date', 'from', 'to'],
  ['activityType'],
  ['isPublic', 'meetingLink'],
];

/** Returns the fields that the user has changed, with those that belong to them. */
export const changesOf = (form: EventForm, before: EventForm): Partial<EventForm> =>
  Object.fromEntries(
    fieldGroups
      .filter((group) => group.some((name) => form[name] !== before[name]))
      .flatMap((group) => group.map((name) => [name, form[name]])),
  );

export type Rules = {
  isKit?: boolean;
  mayPublish: boolean;
  /** The event as it is in the cloud. */
  before?: ShownSchedule;
};

/**
 * Returns a form's event as the cloud stores it. A time that the user hasn't changed stays the same to the millisecond.
 */
export const bodyOf = (form: EventForm, { isKit, mayPublish, before }: Rules): ScheduleBody => {
  const isSameDay = form.date === before?.date;
  const isSameStart = isSameDay && form.from === before?.from;
  const releaseTime = before && isSameStart ? before.releaseTime : momentOf(form.date, form.from);
  const isSameEnd = isKit ? isSameStart : isSameDay && form.to === before?.to;
  const end = isKit ? releaseTime + KIT_DURATION_MS : momentOf(form.date, form.to);
  const finnishTime = before && isSameEnd ? before.finnishTime : end;
  return {
    userId: ownAccount(),
    description: form.description.trim(),
    theme: form.theme.trim(),
    releaseTime,
    finnishTime,
    activityType: form.activityType,
    ...(mayPublish &&
      ({
        publicMeeting: form.isPublic ? 1 : 0,
        meetingLink: form.isPublic ? form.meetingLink.trim() : '',
      } satisfies Partial<ScheduleBody>)),
    ...(before && ({ workshopCode: before.workshopCode } satisfies Partial<ScheduleBody>)),
  };
};

const START_TOLERANCE_MS = 100000;

export type Faults = Partial<Record<'theme' | 'description' | 'meetingLink' | 'time', string>>;

/** Returns the key of what is wrong with the event's time: it ends before it begins, or was moved to the past. */
const timeFaultOf = ({ releaseTime, finnishTime }: ScheduleBody, before?: ShownSchedule): string | undefined => {
  if (releaseTime >= finnishTime) return 'Workshop.timeError';
  const isMoved = before && Math.abs(releaseTime - before.releaseTime) > START_TOLERANCE_MS;
  return isMoved && Date.now() > releaseTime ? 'Workshop.changeError' : undefined;
};

/** Returns what keeps the event from being saved, as keys of texts. */
export const faultsOf = (form: EventForm, rules: Rules): Faults => {
  const needsLink = rules.mayPublish && form.isPublic;
  const time = timeFaultOf(bodyOf(form, rules), rules.before);
  return {
    ...(!form.theme && ({ theme: 'Workshop.themeNull' } satisfies Faults)),
    ...(!form.description && ({ description: 'Workshop.descriptionNull' } satisfies Faults)),
    ...(needsLink && !checkUrl(form.meetingLink.trim()) && ({ meetingLink: 'Workshop.urlError' } satisfies Faults)),
    ...(time && ({ time } satisfies Faults)),
  };
};
