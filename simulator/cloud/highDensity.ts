/*
 * Simulates a test that measures one radio channel after the other, and a history of how busy a
 * radio's channel was. No timer runs: a test is stored as the moment it began, and each request
 * derives the progress from the clock. A test needs its Wi-Fi name first, which a POST creates on
 * the device. While a new test is in its first two seconds, the finished result of the one before
 * is still shown.
 */
import { isUp, lanOf } from '../air';
import { demandOnlineDevice, demandWriting, deviceOf, dottedMacOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

// Tests whether a place suits many clients: an access point measures one channel after the other. The clients on its
// Wi-Fi are listed meanwhile. With the place's document `noisy` all channels are busy.

const TEST_MS = 60000;
/** A new test first shows the result of the one before. */
const STALE_RESULT_MS = 2000;

/** How busy each channel is, in percent, in the order in which they are measured. */
const busyChannels: [channel: number, busy: number][] = [
  [1, 71],
  [6, 88],
  [11, 64],
  [36, 34],
  [52, 12],
  [60, 9],
  [149, 58],
  [157, 27],
  [165, 6],
];

type Test = { began: number };

const demandWritableDevice = (request: SimulatedCloudRequest) => {
  const device = demandOnlineDevice(request, request.query.sn);
  const network = request.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (network) demandWriting(request, network);
  return device;
};

const TEST_SSID = '/service/api/highdensitywifi/test/config/ssid';
route('GET', TEST_SSID, (request) => ({ data: deviceOf(request, request.query.sn).documents.densitySsid ?? '' }));
route('POST', TEST_SSID, (request) => {
  const device = demandWritableDevice(request);
  // Calling this again keeps the first name. It ends with the last four characters of the serial
  // number.
  device.documents.densitySsid ??= `HD-Test-${device.serialNumber.slice(-4)}`;
  return { data: device.documents.densitySsid };
});

const progressOf = (passed: number, isNoisy: boolean): Doc => {
  // Limited to 0 to 1, so a test that ended long ago stays at 100 percent. After 30 of the 60
  // seconds the part is 0.5: four of the nine channels are listed (4.5 rounded down) and 30
  // seconds remain. In a noisy place channel 36 rises from 34 to 89, and channel 6 stops at the
  // limit of 97.
  const part = Math.min(Math.max(passed / TEST_MS, 0), 1);
  const measuredChannels = busyChannels.slice(0, Math.floor(part * busyChannels.length));
  return {
    completePercent: Math.floor(part * 100),
    exceptSconds: Math.ceil((TEST_MS * (1 - part)) / 1000),
    channelMap: Object.fromEntries(
      measuredChannels.map(([channel, busy]) => [channel, isNoisy ? Math.min(busy + 55, 97) : busy]),
    ),
  };
};

const TEST = '/service/api/highdensitywifi/test/trigger';
route('POST', TEST, (request) => {
  const device = demandWritableDevice(request);
  const now = request.world.clock.now();
  // Two refusals come before any change: one without a Wi-Fi name, one while a test is still
  // running. Exactly 60 seconds after the start a new test is allowed. The old test is kept as
  // `densityTestBefore`, which tells the GET route that there is an earlier result to show.
  const test: Test | undefined = device.documents.densityTest;
  if (!device.documents.densitySsid) throw new Refusal(4010, '测试SSID不存在');
  if (test && now - test.began < TEST_MS) throw new Refusal(4009, '正在测试中');
  device.documents.densityTestBefore = test;
  device.documents.densityTest = { began: now } satisfies Test;
  return {};
});
route('GET', TEST, (request) => {
  const device = deviceOf(request, request.query.sn);
  const { densityTest: test, densityTestBefore: before } = device.documents as Record<string, Test | undefined>;
  const passed = request.world.clock.now() - (test?.began ?? 0);
  // The first test has no earlier result, so its first two seconds give null. A later one passes
  // `TEST_MS` as the elapsed time below, which yields a complete result.
  if (!test || (passed < STALE_RESULT_MS && !before)) return { data: null };
  return {
    data: progressOf(passed < STALE_RESULT_MS ? TEST_MS : passed, !!lanOf(request.world, device).documents.noisy),
  };
});

route('GET', '/service/api/highdensitywifi/test/sta', (request) => {
  const { serialNumber } = deviceOf(request, request.query.sn);
  // Clients without an `ssid` are not on the Wi-Fi and are left out, as are those on other
  // devices.
  const phones = request.world.clients.filter(
    ({ parentSn, online, ssid }) => online && ssid && parentSn === serialNumber,
  );
  // The link mode follows from the signal: −55 gives 'VHT80', while −60 and weaker give 'VHT40'.
  return {
    data: phones.map(({ mac, vendor, band, rssi }) => ({
      mac: dottedMacOf(mac),
      staMac: dottedMacOf(mac),
      manufacture: vendor,
      is5g: band === '5G',
      linkMode: rssi > -60 ? 'VHT80' : 'VHT40',
    })),
  };
});

/** How busy a radio's channel was. It is busier in the evening. */
route('GET', '/service/api/chnluti/dev/:sn/channel/nodes', (request) => {
  const { query, params, world } = request;
  const device = deviceOf(request, params.sn);
  const radio = device.radios.find(({ radioId }) => `${radioId}` === query.radio_id);
  // A period that reaches into the future is cut off at the present, because nothing has been
  // measured there yet.
  const [start, end] = [Number(query.start_time), Math.min(Number(query.end_time), world.clock.now())];
  if (!radio || !isUp(world, device)) return { data: [] };
  const intervalMs = 30 * 60000;
  // One value for each full half hour: three hours give 6, and a period that ends before it starts
  // gives none.
  const count = Math.max(Math.floor((end - start) / intervalMs), 0);
  return {
    data: Array.from({ length: count }, (_, index) => {
      // Counted back from the end, so the last value lies exactly on `end`. With 6 values the
      // first is 150 minutes earlier.
      const updateTime = end - (count - 1 - index) * intervalMs;
      const evening = Math.sin((new Date(updateTime).getUTCHours() / 24) * Math.PI);
      // The factor runs from 0.4 at 0:00 UTC to 1.6 at 12:00 UTC. A radio with a `chutil` of 50
      // thus gets 20 or 80, plus 0 to 8 that vary with the index.
      const utilization = Math.round(radio.chutil * (0.4 + 1.2 * evening) + (index % 5) * 2);
      // The last value is the radio's present one, unchanged, so the history ends where the
      // current reading stands. The others are limited to 98.
      return { utilization: index === count - 1 ? radio.chutil : Math.min(utilization, 98), updateTime };
    }),
  };
});
