import { asker, askerNamed } from '../asker';
import { companiesOf, personBy } from '../companies';
import { winCoupon } from '../coupons';
import { eventKinds, eventsIn, eventsOf, familyOf, KIT, type PartnerEvent, type Visit } from '../events';
import { qrPicture } from '../qrPicture';
import { questionnaire } from '../questionnaires';
import { type CloudAsk, type Handler, Refusal, route } from '../routes';
import type { Doc } from '../world';

// Events that partners hold. The paths have no login key; the header has it.

const BASE = '/service/api/workshop';
const serve = (method: string, path: string, handler: Handler<CloudAsk>) =>
  route(method, BASE + path, handler, { open: true });
const read = (path: string, handler: Handler<CloudAsk>) =>
  serve('GET', path, (ask) => {
    asker(ask);
    return handler(ask);
  });

route('GET', '/workshop/types', () => ({ data: eventKinds }), { open: true });
route('GET', '/workshop/questionnaire', ({ query }) => ({ data: questionnaire(query.language, query.dir) }), {
  open: true,
});

const eventBy = (ask: CloudAsk, code: unknown): PartnerEvent => {
  const wanted = `${code ?? ''}`.trim().toUpperCase();
  const found = eventsIn(ask.world).find(({ workshopCode }) => workshopCode === wanted);
  if (!found) throw new Refusal(7101, 'No event has this code');
  return found;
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
  const own = eventsOf(world, query.userId).filter((event) => familyOf(event) === query.commonType);
  return {
    data: own.map(rowOf),
    punchUserCount: sum(own.map(({ visits }) => visits.length)),
    valuableMeetingCount: own.filter(({ visits }) => visits.length).length,
  };
});

/** Returns the fields in the request. Optional ones that are missing stay as they are in `event`. */
const written = ({ body }: CloudAsk, event?: PartnerEvent) => {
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

serve('POST', '/create', (ask) => {
  const owner = askerNamed(ask, ask.body.userId);
  const event = {
    workshopCode: `E${ask.world.nextId().toString(36).toUpperCase()}`.slice(-8),
    ownerId: owner.id,
    ...written(ask),
    visits: [],
    enrolments: [],
    surveys: [],
  };
  eventsIn(ask.world).unshift(event);
  return { meetingCode: event.workshopCode, qrcodeBase64: codePicture(event.workshopCode) };
});

const ownEvent = (ask: CloudAsk, code: unknown, userId: unknown) => {
  const event = eventBy(ask, code);
  if (event.ownerId !== askerNamed(ask, userId).id) throw new Refusal(7102, 'This is somebody else’s event');
  return event;
};

serve('POST', '/check', (ask) => {
  const { workshopCode, userId, releaseTime, finnishTime, activityType } = ask.body;
  askerNamed(ask, userId);
  const other = eventsOf(ask.world, userId).find(
    (one) =>
      one.workshopCode !== workshopCode &&
      one.activityType !== KIT &&
      activityType !== KIT &&
      one.releaseTime < finnishTime &&
      one.finnishTime > releaseTime,
  );
  if (other) throw new Refusal(7103, `“${other.theme}” takes place at the same time.`);
  return {};
});

serve('PUT', '/update', (ask) => {
  const event = ownEvent(ask, ask.body.workshopCode, ask.body.userId);
  Object.assign(event, written(ask, event));
  return {};
});

serve('DELETE', '/delete', (ask) => {
  const event = ownEvent(ask, ask.query.workshopCode, ask.query.userId);
  ask.world.documents.events = eventsIn(ask.world).filter((one) => one !== event);
  return {};
});

read('/qrcode', (ask) => ({ data: codePicture(eventBy(ask, ask.query.workshopCode).workshopCode) }));

/** The organisers of events, for customer engineers. */
const partnerTypes: Record<string, number> = { Provider: 1, CSE: 3, Sale: 4 };
read('/vad/users', (ask) => ({
  data: companiesOf(ask.world).flatMap(({ teamName, teamType, providerLevel, countries, members }) =>
    members
      .filter(({ accountId }) => teamType in partnerTypes && accountId !== asker(ask).id)
      .map(({ accountId, teamRole }) => ({
        vadUserId: ask.world.accounts.find(({ id }) => id === accountId)?.email ?? '',
        vadCountry: countries[0] ?? '',
        vadCompany: teamName,
        type: teamRole === 'Owner' && providerLevel === 'One' ? partnerTypes[teamType] : 2,
      })),
  ),
}));

// Visitors, and people who have signed up.

read('/attendance', (ask) =>
  page(
    newestFirst(eventBy(ask, ask.query.workshopCode).visits, ({ time }) => time).map(({ time, ...visit }) => ({
      ...visit,
      punchTime: time,
    })),
    ask.query,
  ),
);

read('/enrollment', (ask) => {
  const data = eventBy(ask, ask.query.workshopCode).enrolments;
  return { count: data.length, data };
});

serve('POST', '/attendance/email', (ask) => {
  const event = eventBy(ask, ask.body.workshopCode);
  const rows = event.enrolments.map(({ email, name }) => `${email} (${name})`);
  const text = `Registered for “${event.theme}”: ${rows.join(', ')}`;
  ask.world.letters.push({ to: asker(ask).email, code: '', text, at: ask.world.clock.now() });
  return {};
});

serve('POST', '/attendance/upload', (ask) => {
  const { workshopCode, location = '', score = 0, ...files } = ask.body;
  const event = eventBy(ask, workshopCode);
  if (event.ownerId !== asker(ask).id) throw new Refusal(7102, 'This is somebody else’s event');
  ask.world.documents.attendanceReports ??= {};
  ask.world.documents.attendanceReports[event.workshopCode] = {
    location,
    score: Number(score),
    pictures: Object.keys(files).length,
  };
  return {};
});

const kitVisits = ({ world, query }: CloudAsk): Visit[] =>
  newestFirst(
    eventsOf(world, query.userId)
      .filter(({ activityType }) => activityType === KIT)
      .flatMap(({ visits }) => visits),
    ({ time }) => time,
  );
read('/kit/attendance', (ask) =>
  page(
    kitVisits(ask).map(({ userId, time }) => ({ userId, createTime: time })),
    ask.query,
  ),
);
read('/kit/count', (ask) => ({
  count: kitVisits(ask).filter(({ time }) => time >= Number(ask.query.from) && time <= Number(ask.query.to)).length,
}));

// Checking in.

read('/punch/log', (ask) => {
  const { world, query } = ask;
  const person = askerNamed(ask, query.userId);
  const rows = eventsIn(world).flatMap(({ workshopCode, theme, activityType, visits }) =>
    visits
      .filter(({ userId }) => personBy(world, userId) === person)
      .map(({ time }) => ({ id: time, theme, type: activityType, createTime: time, workshopCode })),
  );
  return { data: newestFirst(rows, ({ createTime }) => createTime) };
});

read('/punch/check', (ask) => ({ data: { type: eventBy(ask, ask.query.workshopCode).activityType } }));

serve('POST', '/survey', (ask) => {
  askerNamed(ask, ask.body.userId);
  eventBy(ask, ask.body.workshopCode).surveys.push(ask.body);
  return {};
});

/** Checks a visitor in. The first check-in at a public event wins a coupon. */
serve('POST', '/punch', (ask) => {
  const punch = JSON.parse(`${ask.body.punch}`) as Doc;
  const event = eventBy(ask, punch.workshopCode);
  const person = askerNamed(ask, punch.userId);
  const isKnown = event.visits.some(({ userId }) => personBy(ask.world, userId) === person);
  if (isKnown) return { coupon: [] };
  const coupon = event.publicMeeting ? [winCoupon(ask.world, punch.userId)] : [];
  event.visits.push({
    userId: punch.userId,
    time: ask.world.clock.now(),
    ...(coupon[0] && { couponCode: coupon[0].couponCode }),
  });
  return { coupon };
});
