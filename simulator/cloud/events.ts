import { asker, askerNamed } from '../asker';
import { companiesOf, personBy } from '../companies';
import { winCoupon } from '../coupons';
import { eventKinds, eventsIn, eventsOf, familyOf, KIT, type PartnerEvent, type Visit } from '../events';
import { qrPicture } from '../qrPicture';
import { questionnaire } from '../questionnaires';
import { type Handler, Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

// Events that partners hold. The paths have no login key; the header has it.

const BASE = '/service/api/workshop';
const serve = (method: string, path: string, handler: Handler<SimulatedCloudRequest>) =>
  route(method, BASE + path, handler, { open: true });
const read = (path: string, handler: Handler<SimulatedCloudRequest>) =>
  serve('GET', path, (request) => {
    asker(request);
    return handler(request);
  });

route('GET', '/workshop/types', () => ({ data: eventKinds }), { open: true });
route('GET', '/workshop/questionnaire', ({ query }) => ({ data: questionnaire(query.language, query.dir) }), {
  open: true,
});

const eventBy = (request: SimulatedCloudRequest, code: unknown): PartnerEvent => {
  const wanted = `${code ?? ''}`.trim().toUpperCase();
  const foundEvent = eventsIn(request.world).find(({ workshopCode }) => workshopCode === wanted);
  if (!foundEvent) throw new Refusal(7101, 'No event has this code');
  return foundEvent;
};

const rowOf = ({ ownerId, visits, enrolments, surveys, ...row }: PartnerEvent): Doc => row;
const codePicture = (code: string) => `data:image/png;base64,${qrPicture(code, 480).toString('base64')}`;
const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0);
const newestFirst = <T>(rows: T[], timeOf: (row: T) => number) => [...rows].sort((a, b) => timeOf(b) - timeOf(a));

/** Pages count from 1. */
const page = <T>(rows: T[], { pageSize, pageIndex }: Doc) => ({
  count: rows.length,
  data: rows.slice((Number(pageIndex) - 1) * Number(pageSize), Number(pageIndex) * Number(pageSize)),
});

read('/schedule', ({ world, query }) => {
  const ownEvents = eventsOf(world, query.userId).filter((event) => familyOf(event) === query.commonType);
  return {
    data: ownEvents.map(rowOf),
    punchUserCount: sum(ownEvents.map(({ visits }) => visits.length)),
    valuableMeetingCount: ownEvents.filter(({ visits }) => visits.length).length,
  };
});

/** Returns the fields in the request. Optional ones that are missing stay as they are in `event`. */
const written = ({ body }: SimulatedCloudRequest, event?: PartnerEvent) => {
  const releaseTime = Number(body.releaseTime);
  const finnishTime = Number(body.finnishTime);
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

serve('POST', '/create', (request) => {
  const owner = askerNamed(request, request.body.userId);
  const event = {
    workshopCode: `E${request.world.nextId().toString(36).toUpperCase()}`.slice(-8),
    ownerId: owner.id,
    ...written(request),
    visits: [],
    enrolments: [],
    surveys: [],
  };
  eventsIn(request.world).unshift(event);
  return { meetingCode: event.workshopCode, qrcodeBase64: codePicture(event.workshopCode) };
});

const ownEvent = (request: SimulatedCloudRequest, code: unknown, userId: unknown) => {
  const event = eventBy(request, code);
  if (event.ownerId !== askerNamed(request, userId).id) throw new Refusal(7102, 'This is somebody else’s event');
  return event;
};

serve('POST', '/check', (request) => {
  const { workshopCode, userId, releaseTime, finnishTime, activityType } = request.body;
  askerNamed(request, userId);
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

serve('PUT', '/update', (request) => {
  const event = ownEvent(request, request.body.workshopCode, request.body.userId);
  Object.assign(event, written(request, event));
  return {};
});

serve('DELETE', '/delete', (request) => {
  const event = ownEvent(request, request.query.workshopCode, request.query.userId);
  request.world.documents.events = eventsIn(request.world).filter((otherEvent) => otherEvent !== event);
  return {};
});

read('/qrcode', (request) => ({ data: codePicture(eventBy(request, request.query.workshopCode).workshopCode) }));

/** The organisers of events, for customer engineers. */
const partnerTypes: Record<string, number> = { Provider: 1, CSE: 3, Sale: 4 };
read('/vad/users', (request) => ({
  data: companiesOf(request.world).flatMap(({ teamName, teamType, providerLevel, countries, members }) =>
    members
      .filter(({ accountId }) => teamType in partnerTypes && accountId !== asker(request).id)
      .map(({ accountId, teamRole }) => ({
        vadUserId: request.world.accounts.find(({ id }) => id === accountId)?.email ?? '',
        vadCountry: countries[0] ?? '',
        vadCompany: teamName,
        type: teamRole === 'Owner' && providerLevel === 'One' ? partnerTypes[teamType] : 2,
      })),
  ),
}));

// Visitors, and people who have signed up.

read('/attendance', (request) =>
  page(
    newestFirst(eventBy(request, request.query.workshopCode).visits, ({ time }) => time).map(({ time, ...visit }) => ({
      ...visit,
      punchTime: time,
    })),
    request.query,
  ),
);

read('/enrollment', (request) => {
  const data = eventBy(request, request.query.workshopCode).enrolments;
  return { count: data.length, data };
});

serve('POST', '/attendance/email', (request) => {
  const event = eventBy(request, request.body.workshopCode);
  const rows = event.enrolments.map(({ email, name }) => `${email} (${name})`);
  const text = `Registered for “${event.theme}”: ${rows.join(', ')}`;
  request.world.letters.push({ to: asker(request).email, code: '', text, at: request.world.clock.now() });
  return {};
});

serve('POST', '/attendance/upload', (request) => {
  const { workshopCode, location = '', score = 0, ...files } = request.body;
  const event = eventBy(request, workshopCode);
  if (event.ownerId !== asker(request).id) throw new Refusal(7102, 'This is somebody else’s event');
  request.world.documents.attendanceReports ??= {};
  request.world.documents.attendanceReports[event.workshopCode] = {
    location,
    score: Number(score),
    pictures: Object.keys(files).length,
  };
  return {};
});

const kitVisits = ({ world, query }: SimulatedCloudRequest): Visit[] =>
  newestFirst(
    eventsOf(world, query.userId)
      .filter(({ activityType }) => activityType === KIT)
      .flatMap(({ visits }) => visits),
    ({ time }) => time,
  );
read('/kit/attendance', (request) =>
  page(
    kitVisits(request).map(({ userId, time }) => ({ userId, createTime: time })),
    request.query,
  ),
);
read('/kit/count', (request) => ({
  count: kitVisits(request).filter(({ time }) => time >= Number(request.query.from) && time <= Number(request.query.to))
    .length,
}));

// Checking in.

read('/punch/log', (request) => {
  const { world, query } = request;
  const person = askerNamed(request, query.userId);
  const rows = eventsIn(world).flatMap(({ workshopCode, theme, activityType, visits }) =>
    visits
      .filter(({ userId }) => personBy(world, userId) === person)
      .map(({ time }) => ({ id: time, theme, type: activityType, createTime: time, workshopCode })),
  );
  return { data: newestFirst(rows, ({ createTime }) => createTime) };
});

read('/punch/check', (request) => ({ data: { type: eventBy(request, request.query.workshopCode).activityType } }));

serve('POST', '/survey', (request) => {
  askerNamed(request, request.body.userId);
  eventBy(request, request.body.workshopCode).surveys.push(request.body);
  return {};
});

/** Checks a visitor in. The first check-in at a public event wins a coupon. */
serve('POST', '/punch', (request) => {
  const punch = JSON.parse(`${request.body.punch}`) as Doc;
  const event = eventBy(request, punch.workshopCode);
  const person = askerNamed(request, punch.userId);
  const isKnown = event.visits.some(({ userId }) => personBy(request.world, userId) === person);
  if (isKnown) return { coupon: [] };
  const coupon = event.publicMeeting ? [winCoupon(request.world, punch.userId)] : [];
  event.visits.push({
    userId: punch.userId,
    time: request.world.clock.now(),
    ...(coupon[0] && { couponCode: coupon[0].couponCode }),
  });
  return { coupon };
});
