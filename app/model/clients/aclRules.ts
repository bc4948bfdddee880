import { createUuid } from '#/core/helpers/data';
import { formatDateTime } from '#/core/helpers/format';
import { inZone } from '#/core/helpers/timezone';
import { type Weekday, weekdayEn, weekdayNameMap } from '#/core/helpers/weekday';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { AccessCtrlRule } from '#/services/cloud/accessControl';

/** A rule with what is shown of it. The added fields are never written. */
export type ShownRule = AccessCtrlRule & {
  /** The names of its days. */
  showWeekday?: string;
  selectWeekDay?: Weekday[];
  showStartTime?: string;
  showEndTime?: string;
  /** It ends on the day after. */
  isOverDay?: boolean;
};

type DayTimes = NonNullable<AccessCtrlRule['time']>;

const [sunday, monday, tuesday, wednesday, thursday, friday, saturday] = weekdayEn;
export const week: Weekday[] = [monday, tuesday, wednesday, thursday, friday, saturday, sunday];

const MIDNIGHT = '00:00';
const LAST_MINUTE = '23:59';

/** The cloud's names for the times of a rule. */
export const WORKDAYS = '工作日';
export const WEEKEND = '周末';
export const ALWAYS = '所有时段';
const OWN_TIMES = 'SELF_DEFINED';

const systemTimes: Record<string, { text: string; days: readonly Weekday[] } | undefined> = {
  [WORKDAYS]: { text: 'accessControl.weekDay', days: [monday, tuesday, wednesday, thursday, friday] },
  [WEEKEND]: { text: 'accessControl.weekend', days: [saturday, sunday] },
  [ALWAYS]: { text: 'accessControl.everyDay', days: week },
};

/** Whether the rule is for a group of whole days, which can't be changed. */
export const isAclSystemTime = ({ tmngtName }: Pick<AccessCtrlRule, 'tmngtName'>) => !!systemTimes[tmngtName];

export const clockTime = (date: Date | number = new Date()) => formatDateTime(date, 'hh:mm');

/**
 * Returns the time in a network's zone as a date of this phone: routers apply rules by their own clock. Without a zone
 * it is the phone's time.
 */
export const clockAt = (zone?: string, time = Date.now()): Date => {
  const zonedTime = inZone(time, zone);
  return new Date(zonedTime.year(), zonedTime.month(), zonedTime.date(), zonedTime.hour(), zonedTime.minute());
};

export const today = (now = new Date()) => weekdayEn[now.getDay()] as Weekday;

const dayAfter = (day: Weekday) => weekdayEn[(weekdayEn.indexOf(day) + 1) % weekdayEn.length] as Weekday;

const namesOf = (days: readonly Weekday[]) => listed(days.map((day) => weekdayNameMap[day]));

/** Whether the rule applies right now. */
export const isNowAcl = ({ tmngtName, time }: AccessCtrlRule, now = new Date()): boolean => {
  const day = today(now);
  if (systemTimes[tmngtName]?.days.includes(day)) return true;
  const clock = clockTime(now);
  return (time?.[day] ?? []).slice(0, 2).some(([start, end]) => start <= clock && clock <= end);
};

type AccessLimits = { pause?: number; disconnect?: number; ruleList?: readonly AccessCtrlRule[]; zone?: string };

/**
 * Returns what a client may do now. "free": all its limits are lifted for a while. "off": it was taken off by hand for
 * a while. "resting": its weekly times block it.
 */
export const currentAccessOf = (
  { pause, disconnect, ruleList = [], zone }: AccessLimits = {},
  now = clockAt(zone),
): 'free' | 'off' | 'resting' | 'usual' => {
  const activeRules = ruleList.filter((rule) => isNowAcl(rule, now));
  const isToday = (target: AccessCtrlRule['target']) =>
    activeRules.some((rule) => rule.type === 'single' && rule.target === target);
  if (pause || isToday('ACCEPT')) return 'free';
  if (disconnect || isToday('REJECT')) return 'off';
  return activeRules.some(({ target }) => target === 'REJECT') ? 'resting' : 'usual';
};

/** Whether the rule applies on that day. */
export const isOfDay = ({ type, time }: AccessCtrlRule, day: Weekday) => type !== 'single' || !time || !!time[day];

/** From its start in the first time zone to its end in the last one. */
const DAY_ANYWHERE_MS = 50 * 3600000;
/** The time zones furthest behind and ahead of UTC, and the one between them. */
const zones = ['GMT-12:00', 'GMT+00:00', 'GMT+14:00'];

/**
 * Returns the rules without those for a single day that is over in every time zone. Routers would apply them again a
 * week later, because such a rule names only its weekday. `configTime`, in seconds, tells when all rules were written.
 */
export const unexpiredRulesOf = (
  { list = [], configTime }: { list?: AccessCtrlRule[]; configTime?: string },
  now = Date.now(),
): AccessCtrlRule[] => {
  const isOld = Number(configTime) * 1000 < now - DAY_ANYWHERE_MS;
  const currentDays = zones.map((zone) => today(clockAt(zone, now)));
  const isExpired = (rule: AccessCtrlRule) =>
    rule.type === 'single' && (isOld || !currentDays.some((day) => isOfDay(rule, day)));
  return list.filter((rule) => !isExpired(rule));
};

/**
 * Returns the start and end that all days of a rule share, or undefined if they differ. Times that go on after midnight
 * are stored as two ranges: one until the end of the day, one from the beginning of the next.
 */
const spanOf = (time: DayTimes) => {
  const ranges: [start: string, end: string][] = [];
  for (const [start, end] of Object.values(time).flat()) {
    const sameStart = ranges.find((range) => range[0] === start);
    if (!sameStart) ranges.push([start, end]);
    else if (sameStart[1] !== end) return undefined;
  }
  const [firstRange] = ranges;
  if (firstRange && ranges.length === 1) return { start: firstRange[0], end: firstRange[1], isOverDay: false };
  const evening = ranges.find(([, end]) => end === LAST_MINUTE);
  const morning = ranges.find(([start]) => start === MIDNIGHT);
  if (ranges.length !== 2 || !evening || !morning) return undefined;
  return { start: evening[0], end: morning[1], isOverDay: true };
};

/**
 * Adds to a rule for a client's Internet access the hours and weekdays that screens show. `isValid` is false if its
 * times can't be shown as one span of hours.
 */
export const forMatAclRule = <Rule extends AccessCtrlRule>(
  rule: Rule,
): { isValid: boolean; rule: Rule & ShownRule } => {
  const wholeDays = systemTimes[rule.tmngtName];
  if (wholeDays) {
    const shownTimes = { showStartTime: MIDNIGHT, showEndTime: LAST_MINUTE, isOverDay: false };
    return { isValid: true, rule: { ...rule, ...shownTimes, showWeekday: I18n.t(wholeDays.text), selectWeekDay: [] } };
  }
  const time = rule.time ?? {};
  const span = spanOf(time);
  if (!span) return { isValid: false, rule: { ...rule } };
  // A morning without an evening belongs to the day before.
  const isMorning = (ranges: DayTimes[string]) => ranges.length === 1 && ranges[0]?.[0] === MIDNIGHT;
  const selectWeekDay = (Object.keys(time) as Weekday[]).filter(
    (day) => time[day]?.length && !(span.isOverDay && isMorning(time[day])),
  );
  const shownTimes = { showStartTime: span.start, showEndTime: span.end, isOverDay: span.isOverDay };
  return { isValid: true, rule: { ...rule, ...shownTimes, selectWeekDay, showWeekday: namesOf(selectWeekDay) } };
};

/** Returns the times of a rule for these days. If `end` is before `start`, it means the day after. */
export const timesOf = (days: readonly Weekday[], start: string, end: string): DayTimes => {
  const time: DayTimes = {};
  const addRange = (day: Weekday, range: [start: string, end: string]) => {
    time[day] = [...(time[day] ?? []), range].sort(([a], [b]) => (a < b ? -1 : 1));
  };
  for (const day of days) {
    if (start <= end) addRange(day, [start, end]);
    else {
      addRange(day, [start, LAST_MINUTE]);
      addRange(dayAfter(day), [MIDNIGHT, end]);
    }
  }
  return time;
};

type NewRule = Pick<AccessCtrlRule, 'mac' | 'type'> & Partial<Pick<AccessCtrlRule, 'target' | 'tmngtName' | 'time'>>;

/** Returns a complete rule, which blocks at times of its own unless `rule` says otherwise. */
export const newRule = (rule: NewRule): AccessCtrlRule => ({
  ruleName: `app_${createUuid(20, 16)}`,
  src: 'lan',
  dest: 'wan',
  srcIP: '',
  destIP: '',
  srcPort: '',
  destPort: '',
  proto: 'all',
  target: 'REJECT',
  tmngtName: OWN_TIMES,
  uuid: '',
  by: 'mac',
  ...rule,
});
