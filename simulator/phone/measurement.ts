import { joinedAir, receivable, whoAnswers } from '../air';
import { phoneRoute } from '../routes';
import type { Phone, World } from '../world';
import { connectionOf, linkSpeedOf } from './wifi';

const PRIVATE = /^(10|127|192\.168|172\.(1[6-9]|2\d|3[01]))\./;

const lanOf = (world: World, phone: Phone) => {
  const air = joinedAir(world, phone);
  return air && !air.alone ? (world.lans.find(({ id }) => id === air.lanId) ?? null) : null;
};

const hasInternet = (world: World, phone: Phone) => {
  const { type } = connectionOf(world, phone);
  return type === 'wifi' ? lanOf(world, phone)?.internet === true : type === 'cellular';
};

const reaches = (world: World, phone: Phone, address: string) =>
  PRIVATE.test(address)
    ? whoAnswers(world, phone, address) !== null ||
      world.clients.some(({ ip, online, lanId }) => ip === address && online && lanId === lanOf(world, phone)?.id)
    : hasInternet(world, phone);

phoneRoute('POST', '/ping', async ({ world, phone, body }) => {
  const { count = 1, interval = 1 } = body;
  const gateway = lanOf(world, phone)?.gateway ?? '';
  const named: Record<string, string> = { gateway, dns: gateway || '198.51.100.53' };
  const address = named[body.address] ?? `${body.address}`;
  await world.clock.wait(Math.max(0, count - 1) * interval * 1000 + 20);
  const pingOk = address !== '' && reaches(world, phone, address);
  const delay = PRIVATE.test(address) ? 3 + (world.clock.now() % 5) : 18 + (world.clock.now() % 9);
  return { address, pingOk, lossRate: pingOk ? 0 : 100, delay: pingOk ? delay : -1 };
});

phoneRoute('POST', '/delay', async ({ world, phone }) => {
  await world.clock.wait(300);
  return hasInternet(world, phone)
    ? { speedDelay: 18 + (world.clock.now() % 9), isp: 'Example Telecom', publicIp: '203.0.113.24' }
    : { speedDelay: -1, isp: '', publicIp: '' };
});

const servers = (origin: string) => [
  { url: `${origin}/pages/speed/one`, sponsor: 'Example Telecom' },
  { url: `${origin}/pages/speed/two`, sponsor: 'Sample Net' },
];

/** Where speed is measured; nothing without Internet. */
phoneRoute('POST', '/speedServers', async ({ world, phone, origin }) => {
  await world.clock.wait(300);
  if (!hasInternet(world, phone)) return { serverInfo: '' };
  return { serverInfo: JSON.stringify({ server: servers(origin), isp: 'Example Telecom' }) };
});

/** What a test server carries, in Mbit/s. */
const serverLimit: Record<string, number> = { download: 300, upload: 50 };

/** One second of a test. Its rate grows at the start and then moves about what the Wi-Fi carries, in Mbit/s. */
phoneRoute('POST', '/speed', async ({ world, phone, origin, body }) => {
  const { phase, second, length } = body;
  await world.clock.wait(1000);
  const joined = joinedAir(world, phone);
  const reached = phase === 'local' ? joined !== null : hasInternet(world, phone);
  if (!reached) return { done: true, rate: 0, url: '', errorCode: 'CONNECT_TIMEOUT' };
  const carried = joined ? linkSpeedOf(joined) * 0.65 : 60;
  const best = Math.min(carried, serverLimit[phase] ?? carried);
  const done = second >= length;
  const rate = done ? best * 0.92 : best * Math.min(1, 0.4 + second * 0.25) * (1 - (second % 3) * 0.04);
  return { done, rate: Math.round(rate * 100) / 100, url: servers(origin)[0]?.url };
});

/** Uploads to the access point that the phone is on. */
phoneRoute('POST', '/localUpload', async ({ world, phone }) => {
  await world.clock.wait(1500);
  const joined = joinedAir(world, phone);
  if (!joined) throw new Error('no access point');
  return { rate: Math.round(linkSpeedOf(joined) * 0.5 * 100) / 100 };
});

const channelOf = (frequency: number) => (frequency > 5000 ? (frequency - 5000) / 5 : (frequency - 2407) / 5);

phoneRoute('POST', '/interference', async ({ world, phone }) => {
  await world.clock.wait(800);
  const own = joinedAir(world, phone);
  const others = receivable(world, phone)
    .filter(({ ssid, lanId }) => ssid !== own?.ssid && (!lanId || lanId !== own?.lanId))
    .map(({ ssid, bssid, level, frequency }) => ({
      type: frequency > 5000 ? '5G' : '2.4G',
      channel: channelOf(frequency),
      rssi: level,
      cw: frequency > 5000 ? 2 : 0,
      ssid,
      bssid,
    }));
  const strong = (channel: number) => others.filter((one) => one.channel === channel && one.rssi > -70).length;
  const channel = own ? channelOf(own.frequency) : 0;
  const choice = channel > 14 ? [36, 52, 149, 161] : [1, 6, 11];
  const bestChannel = choice.reduce((best, one) => (strong(one) < strong(best) ? one : best), channel || 1);
  return { isInterfereOk: strong(channel) < 3, channel, bestChannel, scanResult: JSON.stringify(others) };
});
