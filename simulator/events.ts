/*
 * Makes the partner events of the simulated world from a fixed list of seeds and hands them out.
 * The first call of `eventsIn` works out their times, visits and enrolments from the world's clock
 * and stores the result in the world's documents. Later calls return that same array, so changes
 * to an event last and its times don't move along with the clock. `eventsOf` narrows the list to
 * one owner, and `familyOf` sorts an event by its type alone.
 */
import { findAccount } from './companies';
import type { Doc, World } from './world';

// Events of the partner programme, and their visitors.

/** `userId` is what the visitor signs in with. */
export type Visit = { userId: string; time: number; couponCode?: string };

export type PartnerEvent = {
  workshopCode: string;
  ownerId: number;
  theme: string;
  description: string;
  releaseTime: number;
  /**
   * In milliseconds, like `releaseTime`; for seeded events it is the start plus the seed's length.
   */
  finnishTime: number;
  /** The `type` of its kind in `eventKinds`. */
  activityType: number;
  publicMeeting: number;
  meetingLink: string;
  visits: Visit[];
  enrolments: { email: string; name: string; phone: string; createTime: number }[];
  surveys: Doc[];
};

/**
 * Kinds that don't pass a `commonType` count as workshops; of the list below only the `KIT` entry
 * passes one.
 */
const makeKind = (type: number, name: string, dir: string, commonType = 'workshop') => ({
  type,
  name,
  commonType,
  dir,
});

export const KIT = 6;

export const eventKinds = [
  makeKind(0, 'Product training', 'training'),
  makeKind(1, 'Technical workshop', 'training'),
  makeKind(2, 'Partner meeting', 'meeting'),
  makeKind(3, 'Online seminar', 'seminar'),
  makeKind(4, 'Exhibition', 'meeting'),
  makeKind(5, 'Certification', 'training'),
  makeKind(KIT, 'Branded kit', 'kit', 'tavrin'),
];

/**
 * A type that isn't in `eventKinds` falls back to "workshop" instead of failing.
 */
export const familyOf = ({ activityType }: Pick<PartnerEvent, 'activityType'>) =>
  eventKinds.find(({ type }) => type === activityType)?.commonType ?? 'workshop';

const MINUTE = 60000;
const HOUR = 60 * MINUTE;

const companies = [
  'Aldgate Cabling',
  'Brightline Networks',
  'Corner Office IT',
  'Delta Wireless',
  'Elm Street Systems',
];

/**
 * The fields added here steer the making of an event and are taken out before the rest is spread
 * into it, so they don't show up in the stored event.
 */
type Seed = Partial<PartnerEvent> & {
  owner: string;
  /** Hours from now. */
  start: number;
  /** Hours. */
  length: number;
  visitCount?: number;
  /** Minutes between two visitors. */
  visitInterval?: number;
  enrolmentCount?: number;
};

/**
 * Starts are relative to now: -2 with a length of 4 is an event in progress, 6 * 24 is one in six
 * days. A length of 876000 hours is about a hundred years, so such an event stays open.
 */
const seeds: Seed[] = [
  {
    owner: 'installer@example.com',
    workshopCode: 'WIFI7',
    theme: 'Wi-Fi 7 for hotels',
    description: 'Planning, cabling and roaming for places with many guests.',
    activityType: 0,
    start: -2,
    length: 4,
    visitCount: 27,
    visitInterval: 3,
  },
  {
    owner: 'installer@example.com',
    workshopCode: 'MESH26',
    theme: 'Mesh in old buildings',
    description: 'An evening online, with questions at the end.',
    activityType: 3,
    publicMeeting: 1,
    meetingLink: 'https://meet.example.com/mesh26',
    start: 6 * 24,
    length: 2,
    enrolmentCount: 14,
  },
  {
    owner: 'installer@example.com',
    workshopCode: 'VLAN101',
    theme: 'VLANs without fear',
    description: 'For everybody who sets up switches.',
    activityType: 1,
    start: -30 * 24,
    length: 3,
    visitCount: 12,
    visitInterval: 2,
  },
  {
    owner: 'installer@example.com',
    workshopCode: 'KIT26',
    theme: 'Tool kits for installers',
    description: 'Tolvar tavrin',
    activityType: KIT,
    start: -40 * 24,
    length: 876000,
    visitCount: 23,
    visitInterval: 300,
  },
  {
    owner: 'employee@example.com',
    workshopCode: 'POE48',
    theme: 'Power over long cables',
    description: 'What a port can carry.',
    activityType: 1,
    start: -50,
    length: 3,
    visitCount: 4,
    visitInterval: 5,
  },
  {
    owner: 'rina@example.com',
    workshopCode: 'RINA1',
    theme: 'Meeting of the island resellers',
    description: 'Prices and plans of the new year.',
    activityType: 2,
    publicMeeting: 1,
    meetingLink: 'https://meet.example.com/islands',
    start: -26,
    length: 5,
    visitCount: 18,
    visitInterval: 4,
    enrolmentCount: 21,
  },
  {
    owner: 'rina@example.com',
    workshopCode: 'RINAKIT',
    theme: 'Kits for Java and Bali',
    description: 'Tolvar tavrin',
    activityType: KIT,
    start: -90 * 24,
    length: 876000,
    visitCount: 6,
    visitInterval: 900,
  },
];

const visitorMailOf = (index: number) =>
  `visitor${index + 1}@${companies[index % companies.length]?.split(' ')[0]?.toLowerCase()}.example`;

/** Returns the events of a new world, with their visitors and the people who have signed up. */
const makeFirstEvents = (world: World): PartnerEvent[] =>
  seeds.map(({ owner, start, length, visitCount = 0, visitInterval = 0, enrolmentCount = 0, ...event }) => {
    const now = world.clock.now();
    // Rounded down to a whole minute, so the start has no stray seconds.
    const releaseTime = Math.floor((now + start * HOUR) / MINUTE) * MINUTE;
    const finnishTime = releaseTime + length * HOUR;
    // Visits are counted back from here, so that none lies in the future or after the end. The 27
    // visits of WIFI7, 3 minutes apart, reach back 81 minutes from now, which is still after its
    // start 2 hours ago.
    const lastVisitAt = Math.min(now, finnishTime);
    // The order matters: defaults come first, the seed's own fields replace them, and the
    // calculated values come last. Indexes 0, 4, 8 and so on get a coupon code. Enrolments lie 5
    // hours apart and end 5 hours before the start, or before now if the event is yet to come.
    return {
      workshopCode: '',
      ownerId: findAccount(world, owner)?.id ?? 0,
      theme: '',
      description: '',
      activityType: 0,
      publicMeeting: 0,
      meetingLink: '',
      surveys: [],
      ...event,
      releaseTime,
      finnishTime,
      visits: Array.from({ length: visitCount }, (_, index) => ({
        userId: visitorMailOf(index),
        time: lastVisitAt - (index + 1) * visitInterval * MINUTE,
        ...(index % 4 ? {} : { couponCode: `NS${2026000 + index}${`${releaseTime}`.slice(0, 8)}` }),
      })),
      enrolments: Array.from({ length: enrolmentCount }, (_, index) => ({
        email: visitorMailOf(index),
        name: companies[index % companies.length] ?? '',
        phone: `555-010-${2100 + index}`,
        createTime: Math.min(now, releaseTime) - (index + 1) * 5 * HOUR,
      })),
    };
  });

/** Returns all events, newest first; so are the visits of each. */
export const eventsIn = (world: World): PartnerEvent[] => {
  // The events are made on first use, which fixes their times from that moment.
  world.documents.events ??= makeFirstEvents(world);
  return world.documents.events;
};

/**
 * An unknown user gets an empty list. The list is a new array but holds the stored events
 * themselves: editing one changes the world, while adding to the list doesn't.
 */
export const eventsOf = (world: World, userId: unknown): PartnerEvent[] => {
  const owner = findAccount(world, userId);
  return owner ? eventsIn(world).filter(({ ownerId }) => ownerId === owner.id) : [];
};
