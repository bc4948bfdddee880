import { phoneRoute } from '../routes';
import type { Phone, World } from '../world';

type Happening = { number: number; name: string; data: unknown; at: number; isKnown?: boolean };

const listOf = (phone: Phone): Happening[] => {
  phone.documents.happenings ??= [];
  return phone.documents.happenings;
};

/** Makes something happen to the phone. The application hears of it within a second. */
export const happen = (world: World, phone: Phone, name: string, data: unknown = {}) => {
  const list = listOf(phone);
  list.push({ number: world.nextId(), name, data, at: world.clock.now() });
  list.splice(0, list.length - 50);
};

/** Tells whether the user has started the application by opening a push message. */
const hasStartedApp = ({ name, data, isKnown }: Happening) =>
  name === 'notification' && (data as { type?: string }).type === 'opened' && !isKnown;

/**
 * Returns what has happened since number `after`. At its first request (`after` -1) an application gets only the push
 * message that has started it.
 */
phoneRoute('POST', '/happenings', ({ phone, body }) => {
  const list = listOf(phone);
  const lastNumber = list.at(-1)?.number ?? 0;
  const news = body.after < 0 ? list.filter(hasStartedApp).slice(-1) : list.filter(({ number }) => number > body.after);
  const happenings = news.map(({ isKnown, ...happening }) => happening);
  for (const happening of list) happening.isKnown = true;
  return { last: lastNumber, happenings };
});

/** Makes something happen, for the page of the phone's surroundings: a push message, a shake, a link. */
phoneRoute('POST', '/happen', ({ world, phone, body }) => {
  happen(world, phone, `${body.name}`, body.data);
  return {};
});
