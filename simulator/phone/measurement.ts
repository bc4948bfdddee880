import { deviceAtAddress, joinedWifiOf } from '../air';
import { pathRateOf } from '../cables';
import { hasWebApi } from '../models';
import { Answer, devicePages, NO_ANSWER, phoneRoute, route, type SimulatedDeviceRequest } from '../routes';
import type { Phone, World } from '../world';
import { connectionOf, linkSpeedOf } from './wifi';

const PRIVATE_ADDRESS = /^(10|127|192\.168|172\.(1[6-9]|2\d|3[01]))\./;

const joinedLanOf = (world: World, phone: Phone) => {
  const wifi = joinedWifiOf(world, phone);
  return wifi && !wifi.alone ? (world.lans.find(({ id }) => id === wifi.lanId) ?? null) : null;
};

const hasInternet = (world: World, phone: Phone) => {
  const { type } = connectionOf(world, phone);
  return type === 'wifi' ? joinedLanOf(world, phone)?.internet === true : type === 'cellular';
};

const canReach = (world: World, phone: Phone, address: string) =>
  PRIVATE_ADDRESS.test(address)
    ? deviceAtAddress(world, phone, address) !== null ||
      world.clients.some(({ ip, online, lanId }) => ip === address && online && lanId === joinedLanOf(world, phone)?.id)
    : hasInternet(world, phone);

phoneRoute('POST', '/ping', async ({ world, phone, body }) => {
  const { address, count = 1, interval = 1 } = body;
  await world.clock.wait(Math.max(0, count - 1) * interval * 1000 + 20);
  const pingOk = canReach(world, phone, address);
  const delay = PRIVATE_ADDRESS.test(address) ? 3 + (world.clock.now() % 5) : 18 + (world.clock.now() % 9);
  return { address, pingOk, lossRate: pingOk ? 0 : 100, delay: pingOk ? delay : -1 };
});

/** The servers with which phones measure their speed. */
route(
  'GET',
  '/ovraapp/speedtest/servers',
  ({ world, phone, origin }) =>
    hasInternet(world, phone)
      ? {
          server: [
            { url: `${origin}/phone/speed/one`, sponsor: 'Example Telecom' },
            { url: `${origin}/phone/speed/two`, sponsor: 'Sample Net' },
          ],
          isp: 'Example Telecom',
          publicIp: '203.0.113.24',
        }
      : NO_ANSWER,
  { open: true },
);

/** In Mbps. A phone's document `line` takes its place. */
const DEFAULT_LINE = { download: 120, upload: 40 };

/** Returns the speed of the phone's Internet connection. On Wi-Fi the cables of the access point limit it. */
const lineOf = (world: World, phone: Phone): typeof DEFAULT_LINE => {
  const { download, upload } = phone.documents.line ?? DEFAULT_LINE;
  const sn = joinedWifiOf(world, phone)?.deviceSn;
  const accessPoint = world.devices.find(({ serialNumber }) => serialNumber === sn);
  const cables = accessPoint ? pathRateOf(world, accessPoint) : Number.POSITIVE_INFINITY;
  return { download: Math.min(download, cables), upload: Math.min(upload, cables) };
};

/** When the transfers of each phone end. Those in the same direction run one after the other. */
const transferEnds = new WeakMap<Phone, { download: number; upload: number }>();

/** The part of a Wi-Fi's link speed that is left for data. */
const DATA_SHARE = 0.65;
/** In Mbps, without Wi-Fi. */
const CELLULAR_RATE = 60;

/** Waits as long as a transfer takes, at `limit` Mbps or at the speed of the phone's Wi-Fi if that is lower. */
const waitForTransfer = async (
  world: World,
  phone: Phone,
  direction: keyof typeof DEFAULT_LINE,
  bytes: number,
  limit: number,
) => {
  const joinedWifi = joinedWifiOf(world, phone);
  const rate = Math.min(limit, joinedWifi ? linkSpeedOf(joinedWifi) * DATA_SHARE : CELLULAR_RATE);
  const now = world.clock.now();
  const ends = transferEnds.get(phone) ?? { download: 0, upload: 0 };
  transferEnds.set(phone, ends);
  ends[direction] = Math.max(now, ends[direction]) + (bytes * 8) / 1000 / rate;
  await world.clock.wait(ends[direction] - now);
};

const answerBytes = (size: number) =>
  new Answer(Buffer.alloc(size, 'x'), 200, { 'content-type': 'application/octet-stream' });

const MAX_BYTES = 1 << 26;

phoneRoute('GET', '/speed/:server', async ({ world, phone, query }) => {
  if (!hasInternet(world, phone)) return NO_ANSWER;
  const size = Math.min(Number(query.size) || 0, MAX_BYTES);
  await waitForTransfer(world, phone, 'download', size, lineOf(world, phone).download);
  return answerBytes(size);
});

phoneRoute('POST', '/speed/:server', async ({ world, phone, raw }) => {
  if (!hasInternet(world, phone)) return NO_ANSWER;
  await waitForTransfer(world, phone, 'upload', raw.length, lineOf(world, phone).upload);
  return {};
});

/** Phones measure their Wi-Fi with a file on the access point. */
const page = devicePages(({ productType }) => hasWebApi(productType));
const UPLOAD = '/cgi-bin/luci/api/upload/wifiTest';
const isLoggedIn = ({ device, query }: SimulatedDeviceRequest) => device.sessions.has(query.auth ?? '');

page('POST', UPLOAD, async (request) => {
  const { world, phone, device, body, raw } = request;
  if (!isLoggedIn(request)) return new Answer({ code: 2, error: 'session expired' }, 403);
  await waitForTransfer(world, phone, 'upload', raw.length, Number.POSITIVE_INFINITY);
  device.documents.wifiTest = body.file?.data?.length ?? 0;
  return { code: 0 };
});

page('DELETE', UPLOAD, (request) => {
  if (isLoggedIn(request)) delete request.device.documents.wifiTest;
  return { code: 0 };
});

page('GET', '/www-wifi-test/wifiTest.file', async ({ world, phone, device }) => {
  const size = device.documents.wifiTest;
  if (!size) return new Answer('Not Found', 404);
  await waitForTransfer(world, phone, 'download', size, Number.POSITIVE_INFINITY);
  return answerBytes(size);
});
