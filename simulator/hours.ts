import type { Client, Doc, Lan, SsidEntry, World } from './world';

// Settings that apply at certain times of the week only.

const days = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

const clockTimeOf = (date: Date) =>
  [date.getHours(), date.getMinutes()].map((part) => `${part}`.padStart(2, '0')).join(':');

/** Tells whether `now` lies in a period of `time`, which has lists such as [["06:00", "22:00"]] by weekday. */
export const isWithin = (time: Doc, now: Date): boolean => {
  const ranges: [string, string][] = time[days[now.getDay()] ?? ''] ?? [];
  return ranges.some(([start, end]) => start <= clockTimeOf(now) && clockTimeOf(now) <= end);
};

/** Returns the local time in a zone, "GMT+08:00" or "Asia/Shanghai", as a date in the zone of this computer. */
const clockIn = (zone: string | undefined, time: number) => {
  const [, sign, hours = 0, minutes = 0] = /^GMT([+-])(\d+):(\d+)$/.exec(zone ?? '') ?? [];
  const ahead = (Number(hours) * 60 + Number(minutes)) * (sign === '-' ? -60000 : 60000);
  return new Date(new Date(time + ahead).toLocaleString('en-US', { timeZone: sign ? 'UTC' : zone || undefined }));
};

/** Returns the local time of a place's router: in the zone that was set on it for this network, else in the cloud's. */
export const routerTimeOf = (world: World, lan?: Lan): Date => {
  const { networkId } = world.devices.find(({ serialNumber }) => serialNumber === lan?.mainSn) ?? {};
  const timezone: Doc = lan?.documents.timezone ?? {};
  const network = world.networks.find(({ lnid }) => lnid === networkId);
  return clockIn(timezone.networkId === networkId ? timezone.zonename : network?.timezone, world.clock.now());
};

/** Whether a Wi-Fi is sent out now. */
export const isOnAir = (world: World, ssid: SsidEntry): boolean => {
  const { enable, tmngt } = ssid;
  if (enable === 'false' || tmngt?.tmmode !== 'def') return enable !== 'false';
  const lan = world.lans.find(({ documents }) => documents.wireless?.ssidList?.includes(ssid));
  return isWithin(tmngt.ssidTmngInfo ?? {}, routerTimeOf(world, lan));
};

/** Whether a client is online. Outside the hours of its Wi-Fi it isn't. */
export const isThere = (world: World, { online, lanId, ssid }: Client): boolean => {
  const ssids: SsidEntry[] = (ssid && world.lans.find(({ id }) => id === lanId)?.documents.wireless?.ssidList) || [];
  const ownSsid = ssids.find(({ ssidName }) => ssidName === ssid);
  return online && (!ownSsid || isOnAir(world, ownSsid));
};
