import type { Client, Doc, World } from './world';

// What holds at certain times of the week only.

const days = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

const clockTime = (date: Date) =>
  [date.getHours(), date.getMinutes()].map((part) => `${part}`.padStart(2, '0')).join(':');

/** `time`: lists of periods such as ["06:00", "22:00"] by weekdays. */
export const isWithin = (time: Doc, now: Date): boolean => {
  const ranges: [string, string][] = time[days[now.getDay()] ?? ''] ?? [];
  return ranges.some(([start, end]) => start <= clockTime(now) && clockTime(now) <= end);
};

/** Whether a Wi-Fi is sent out now. */
export const isOnAir = ({ clock }: World, { enable, tmngt }: Doc): boolean =>
  enable !== 'false' && (tmngt?.tmmode !== 'def' || isWithin(tmngt.ssidTmngInfo ?? {}, new Date(clock.now())));

/** Whether a client is there: nobody is on a Wi-Fi outside its hours. */
export const isThere = (world: World, { online, lanId, ssid }: Client): boolean => {
  const rows: Doc[] = (ssid && world.lans.find(({ id }) => id === lanId)?.documents.wireless?.ssidList) || [];
  const own = rows.find(({ ssidName }) => ssidName === ssid);
  return online && (!own || isOnAir(world, own));
};
