/*
 * Keeps the events that partners hold, from creating and editing them to check-in, surveys and
 * attendance reports. Requests find an event by its code, and the visits, enrolments and surveys
 * live inside the event itself, so deleting an event removes them too. Reading routes demand an
 * account in the request before their handler runs, while most writing routes also compare the
 * account with the user or owner concerned. Failures are thrown as a `Refusal` with a number: 7101
 * for an unknown code, 7102 for another user's event, 7103 for a clash of times.
 */
import { accountOfRequest, demandOwnAccount } from '../accountOfRequest';
import { companiesOf, findAccount } from '../companies';
import { winCoupon } from '../coupons';
import { eventKinds, eventsIn, eventsOf, familyOf, KIT, type PartnerEvent, type Visit } from '../events';
import { drawQrCode } from '../qrPicture';
import { questionnaireFor } from '../questionnaires';
import { type Handler, Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

// Events that partners hold. The paths have no login key; the header has it.

const BASE = '/service/api/workshop';
/** Adds a request below `/service/api/workshop`, whose path has no login key. */
const eventRoute = (method: string, path: string, handler: Handler<SimulatedCloudRequest>) =>
  route(method, BASE + path, handler, { open: true });
/** Adds a request that only reads. Throws if the login key in the header is missing. */
const readingRoute = (path: string, handler: Handler<SimulatedCloudRequest>) =>
  eventRoute('GET', path, (request) => {
    // Called for its exception alone; the account it returns is not used here. Routes added with
    // `eventRoute` do not get this check and must make their own.
    accountOfRequest(request);
    return handler(request);
  });

route('GET', '/workshop/types', () => ({ data: eventKinds }), { open: true });
route('GET', '/workshop/questionnaire', ({ query }) => ({ data: questionnaireFor(query.language, query.dir) }), {
  open: true,
});

const findEvent = (request: SimulatedCloudRequest, code: unknown): PartnerEvent => {
  // Codes are stored in upper case, so typed ones are trimmed and converted: " ers " finds "ERS".
  // A missing code becomes an empty text instead of the word "undefined".
  const searchedCode = `${code ?? ''}`.trim().toUpperCase();
  const foundEvent = eventsIn(request.world).find(({ workshopCode }) => workshopCode === searchedCode);
  if (!foundEvent) throw new Refusal(7101, 'No event has this code');
  return foundEvent;
};

/**
 * Leaves out the owner and the three lists, so that an event in a schedule carries neither its
 * visitors nor their answers.
 */
const rowOf = ({ ownerId, visits, enrolments, surveys, ...row }: PartnerEvent): Doc => row;
const qrCodeOf = (code: string) => `data:image/png;base64,${drawQrCode(code, 480).toString('base64')}`;
const sumOf = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);
/**
 * Sorts a copy, because `sort` works in place and would otherwise reorder the lists stored in the
 * world.
 */
const sortNewestFirst = <T>(rows: T[], timeOf: (row: T) => number) => [...rows].sort((a, b) => timeOf(b) - timeOf(a));

/** Pages count from 1. */
const pageOf = <T>(rows: T[], { pageSize, pageIndex }: Doc) => ({
  count: rows.length,
  data: rows.slice((Number(pageIndex) - 1) * Number(pageSize), Number(pageIndex) * Number(pageSize)),
});

readingRoute('/schedule', ({ world, query }) => {
  // The two counts below differ: `punchUserCount` adds up all visits, `valuableMeetingCount`
  // counts the events with at least one. Events with 3, 0 and 2 visits give 5 and 2.
  const ownEvents = eventsOf(world, query.userId).filter((event) => familyOf(event) === query.commonType);
  return {
    data: ownEvents.map(rowOf),
    punchUserCount: sumOf(ownEvents.map(({ visits }) => visits.length)),
    valuableMeetingCount: ownEvents.filter(({ visits }) => visits.length).length,
  };
});

/** Returns the fields in the request. Optional ones that are missing stay as they are in `event`. */
const readFields = ({ body }: SimulatedCloudRequest, event?: PartnerEvent) => {
  const releaseTime = Number(body.releaseTime);
  const finnishTime = Number(body.finnishTime);
  // The comparison is negated on purpose: a missing time becomes NaN, for which every comparison
  // is false, so it is refused as well. Equal times are refused too.
  if (!(releaseTime < finnishTime)) throw new Refusal(4000, 'An event ends after it has begun');
  return {
    theme: `${body.theme ?? ''}`,
    description: `${body.description ?? ''}`,
    activityType: Number(body.activityType),
    releaseTime,
    finnishTime,
    publicMeeting: Number(body.publicMeeting ?? event?.publicMeeting ?? 0),
    meetingLink: `${body.meetingLink ?? event?.meetingLink ?? ''}`,
  };
};

eventRoute('POST', '/create', (request) => {
  const owner = demandOwnAccount(request, request.body.userId);
  // The code is "E" followed by a new number in base 36, so 1000 gives "ERS". The upper case is
  // needed because `findEvent` converts what it searches for. Only the last 8 characters are kept,
  // so a number with 8 or more digits in base 36 pushes the "E" out.
  const event = {
    workshopCode: `E${request.world.nextId().toString(36).toUpperCase()}`.slice(-8),
    ownerId: owner.id,
    ...readFields(request),
    visits: [],
    enrolments: [],
    surveys: [],
  };
  // New events go to the front. This depends on `eventsIn` handing out the stored list itself, not
  // a copy.
  eventsIn(request.world).unshift(event);
  return { meetingCode: event.workshopCode, qrcodeBase64: qrCodeOf(event.workshopCode) };
});

/** Returns the event with this code. Throws if it is another user's. */
const demandOwnEvent = (request: SimulatedCloudRequest, code: unknown, userId: unknown) => {
  // The event is looked up first, so an unknown code is refused with 7101 before the account is
  // examined.
  const event = findEvent(request, code);
  if (event.ownerId !== demandOwnAccount(request, userId).id) throw new Refusal(7102, 'This is somebody else’s event');
  return event;
};

eventRoute('POST', '/check', (request) => {
  const { workshopCode, userId, releaseTime, finnishTime, activityType } = request.body;
  demandOwnAccount(request, userId);
  // Two events clash if each begins before the other ends. One from 10 to 11 and one from 11 to 12
  // do not clash, as the comparisons are strict. The event being edited is skipped, since it would
  // clash with itself, and events of type `KIT` clash with nothing.
  const otherEvent = eventsOf(request.world, userId).find(
    (event) =>
      event.workshopCode !== workshopCode &&
      event.activityType !== KIT &&
      activityType !== KIT &&
      event.releaseTime < finnishTime &&
      event.finnishTime > releaseTime,
  );
  if (otherEvent) throw new Refusal(7103, `“${otherEvent.theme}” takes place at the same time.`);
  return {};
});

eventRoute('PUT', '/update', (request) => {
  const event = demandOwnEvent(request, request.body.workshopCode, request.body.userId);
  // `readFields` returns neither the code, the owner nor the lists, so an update leaves those
  // alone. A missing `meetingLink` or `publicMeeting` keeps its old value, but a missing theme or
  // description becomes empty.
  Object.assign(event, readFields(request, event));
  return {};
});

eventRoute('DELETE', '/delete', (request) => {
  const event = demandOwnEvent(request, request.query.workshopCode, request.query.userId);
  request.world.documents.events = eventsIn(request.world).filter((otherEvent) => otherEvent !== event);
  return {};
});

// Draws the stored code, not the one in the query, so the picture has the right spelling even if
// the request used lower case.
readingRoute('/qrcode', (request) => ({ data: qrCodeOf(findEvent(request, request.query.workshopCode).workshopCode) }));

/** The organisers of events, for customer engineers. */
const partnerTypes: Record<string, number> = { Provider: 1, CSE: 3, Sale: 4 };
// Members of companies whose type is not in `partnerTypes` are left out, and so is the person who
// asks. The owner of a company with provider level 'One' gets the number of the company's type,
// for example 4 for 'Sale'. Everybody else gets 2.
readingRoute('/vad/users', (request) => ({
  data: companiesOf(request.world).flatMap(({ teamName, teamType, providerLevel, countries, members }) =>
    members
      .filter(({ accountId }) => teamType in partnerTypes && accountId !== accountOfRequest(request).id)
      .map(({ accountId, teamRole }) => ({
        vadUserId: request.world.accounts.find(({ id }) => id === accountId)?.email ?? '',
        vadCountry: countries[0] ?? '',
        vadCompany: teamName,
        type: teamRole === 'Owner' && providerLevel === 'One' ? partnerTypes[teamType] : 2,
      })),
  ),
}));

// Visitors, and people who have signed up.

readingRoute('/attendance', (request) =>
  pageOf(
    sortNewestFirst(findEvent(request, request.query.workshopCode).visits, ({ time }) => time).map(
      ({ time, ...visit }) => ({
        ...visit,
        punchTime: time,
      }),
    ),
    request.query,
  ),
);

// Unlike the attendance, this list is returned whole and in its stored order, without pages.
readingRoute('/enrollment', (request) => {
  const data = findEvent(request, request.query.workshopCode).enrolments;
  return { count: data.length, data };
});

// The list of enrolments goes as a letter to the account that asks, not to the people who have
// enrolled.
eventRoute('POST', '/attendance/email', (request) => {
  const event = findEvent(request, request.body.workshopCode);
  const rows = event.enrolments.map(({ email, name }) => `${email} (${name})`);
  const text = `Registered for “${event.theme}”: ${rows.join(', ')}`;
  request.world.letters.push({ to: accountOfRequest(request).email, code: '', text, at: request.world.clock.now() });
  return {};
});

eventRoute('POST', '/attendance/upload', (request) => {
  // Whatever remains in the body after these three fields counts as a picture. Just the number of
  // pictures is stored, so a new field in this request must be taken out here or it raises the
  // count.
  const { workshopCode, location = '', score = 0, ...files } = request.body;
  const event = findEvent(request, workshopCode);
  if (event.ownerId !== accountOfRequest(request).id) throw new Refusal(7102, 'This is somebody else’s event');
  // Reports are kept by event code, one for each event. A second upload replaces the first.
  request.world.documents.attendanceReports ??= {};
  request.world.documents.attendanceReports[event.workshopCode] = {
    location,
    score: Number(score),
    pictures: Object.keys(files).length,
  };
  return {};
});

/**
 * Merges the visits of all the user's events of type `KIT`, newest first. The two routes below
 * share it, so the list and the count rest on the same visits.
 */
const kitVisitsOf = ({ world, query }: SimulatedCloudRequest): Visit[] =>
  sortNewestFirst(
    eventsOf(world, query.userId)
      .filter(({ activityType }) => activityType === KIT)
      .flatMap(({ visits }) => visits),
    ({ time }) => time,
  );
// With a `pageSize` of 10, `pageIndex` 2 returns the 11th to the 20th visit, while `count` remains
// the number of all visits.
readingRoute('/kit/attendance', (request) =>
  pageOf(
    kitVisitsOf(request).map(({ userId, time }) => ({ userId, createTime: time })),
    request.query,
  ),
);
// Both ends of the period are included. If one of them is missing, it becomes NaN, no visit
// matches and the count is 0.
readingRoute('/kit/count', (request) => ({
  count: kitVisitsOf(request).filter(
    ({ time }) => time >= Number(request.query.from) && time <= Number(request.query.to),
  ).length,
}));

// Checking in.

readingRoute('/punch/log', (request) => {
  const { world, query } = request;
  const person = demandOwnAccount(request, query.userId);
  // Compares the accounts that the ids lead to, not the ids themselves. Different spellings of an
  // id count as one person if `findAccount` resolves them to the same account. The check-in route
  // below does the same.
  const rows = eventsIn(world).flatMap(({ workshopCode, theme, activityType, visits }) =>
    visits
      .filter(({ userId }) => findAccount(world, userId) === person)
      .map(({ time }) => ({ id: time, theme, type: activityType, createTime: time, workshopCode })),
  );
  return { data: sortNewestFirst(rows, ({ createTime }) => createTime) };
});

readingRoute('/punch/check', (request) => ({
  data: { type: findEvent(request, request.query.workshopCode).activityType },
}));

eventRoute('POST', '/survey', (request) => {
  demandOwnAccount(request, request.body.userId);
  findEvent(request, request.body.workshopCode).surveys.push(request.body);
  return {};
});

/** Checks a visitor in. The first check-in at a public event wins a coupon. */
eventRoute('POST', '/punch', (request) => {
  // The field `punch` holds JSON as text, so it is parsed a second time here. Text that is not
  // JSON throws before anything has changed.
  const punch = JSON.parse(`${request.body.punch}`) as Doc;
  const event = findEvent(request, punch.workshopCode);
  const person = demandOwnAccount(request, punch.userId);
  // A repeated check-in succeeds with an empty list of coupons. It must return before `winCoupon`
  // is called, or the visitor would win again and be counted twice.
  const isCheckedIn = event.visits.some(({ userId }) => findAccount(request.world, userId) === person);
  if (isCheckedIn) return { coupon: [] };
  // A list with one coupon or none, which is also the form of the answer. At an event that is not
  // public, `coupon[0]` is undefined and the visit gets no `couponCode`.
  const coupon = event.publicMeeting ? [winCoupon(request.world, punch.userId)] : [];
  event.visits.push({
    userId: punch.userId,
    time: request.world.clock.now(),
    ...(coupon[0] && { couponCode: coupon[0].couponCode }),
  });
  return { coupon };
});
