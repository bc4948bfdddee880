/*
 * Simulates the optimisation of a network's radios, started by hand or through an access
 * controller. Both ways record an entry first, then let the world's clock finish it after a
 * minute, when `moveRadios` changes the channels. Runs, scans and settings share one document per
 * network, which the routes change in place. Readers poll the entries to see how far they are.
 */
import { demandWriting, devicesOf, networkOf, networksOf, onlineStatusOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Device, Doc, Network, World } from '../world';

// The cloud optimises the radios of access points of the type AP. The network's document `rrm` has the runs; `rrmFails`
// makes them fail.

const RUN_MS = 60000;
const LOW_CHANNELS = [1, 6, 11];
/**
 * Low and high channels alternate, so that access points next to each other in the list land far
 * apart.
 */
const HIGH_CHANNELS = [36, 149, 44, 157];

/**
 * Creates the document on first use, even for a reading route, and returns the stored object
 * itself. Callers rely on that: what they assign to it is kept.
 */
const optimisationOf = (network: Network): Doc => {
  network.documents.rrm ??= {
    runs: [],
    scans: [],
    scan: { isTriggerScanByFirstOnline: false },
    settings: { scene: 'COMMON', optimizeEnable: false },
  };
  return network.documents.rrm;
};

/**
 * Access points that are offline or have no radios are neither counted nor moved.
 */
const accessPointsOf = (world: World, network: Network) =>
  devicesOf(world, network).filter(
    (device) => device.productType === 'AP' && device.radios.length && onlineStatusOf(world, device) === 'ON',
  );

/** Returns the channel of each radio and a better one, and moves the radio there unless `isFailed`. */
const moveRadios = (accessPoints: Device[], isFailed: boolean) =>
  accessPoints.flatMap((device, index) =>
    device.radios.map((radio, band) => {
      // Takes the entry at the remainder, so the channels repeat down the list. The device at
      // index 5 gets 11 for its first radio (5 % 3 = 2) and 149 for any other (5 % 4 = 1).
      const [advisedChannel] = band ? HIGH_CHANNELS.slice(index % 4) : LOW_CHANNELS.slice(index % 3);
      // Must be built before the radio is changed, or `channel` would show the new value.
      const row = { ap_sn: device.serialNumber, channel: radio.channel, channel_adv_not_only_tl: advisedChannel };
      // Lowers the load by 12 but not below 4: 30 becomes 18, and 10 becomes 4.
      if (!isFailed) Object.assign(radio, { channel: advisedChannel, chutil: Math.max(4, radio.chutil - 12) });
      return row;
    }),
  );

const OPTIMISATION = '/service/api/optimize/group/:groupId';

route('POST', '/radio/optimize/auto/group/:groupId/key/:key', (request) => {
  const { world, params } = request;
  const network = demandWriting(request, networkOf(request, params.groupId));
  if (!accessPointsOf(world, network).length) throw new Refusal(4005, '网点下无在线设备');
  const { runs } = optimisationOf(network);
  // New runs go to the front, so looking at the first is enough to keep two from running at once.
  if (runs[0]?.rrmStatus === 'running') throw new Refusal(4009, '正在优化中');
  const now = world.clock.now();
  const run: Doc = {
    trigger: `rrm${world.nextId()}`,
    rrmStatus: 'running',
    createTime: now,
    updateTime: now,
    list: [],
  };
  runs.unshift(run);
  // Devices and `rrmFails` are read when the minute is over, so an access point that comes online
  // meanwhile is included. `run` is already in the list and is completed in place.
  world.clock.after(RUN_MS, () => {
    const isFailed = !!network.documents.rrmFails;
    const list = moveRadios(accessPointsOf(world, network), isFailed);
    Object.assign(run, { list, rrmStatus: isFailed ? 'failed' : 'complete', updateTime: world.clock.now() });
  });
  return {};
});

route('GET', `${OPTIMISATION}/runs`, (request) => {
  const { runs } = optimisationOf(networkOf(request, request.params.groupId));
  // Leaves out the rows of each run, which the result route returns.
  return { data: { count: runs.length, list: runs.map(({ list: _, ...run }: Doc) => run) } };
});

route('GET', '/service/api/optimize/run/:id/result', (request) => {
  const run = networksOf(request)
    .flatMap((network): Doc[] => optimisationOf(network).runs)
    .find(({ trigger }) => trigger === request.params.id);
  // A run still going gives a count of 0; an unknown id gives null.
  return { data: run ? { count: run.list.length, list: run.list } : null };
});

route('GET', `${OPTIMISATION}/scan`, (request) => ({
  data: optimisationOf(networkOf(request, request.params.groupId)).scan,
}));
route('POST', `${OPTIMISATION}/scan`, (request) => {
  optimisationOf(demandWriting(request, networkOf(request, request.params.groupId))).scan = request.body;
  return {};
});

route(
  'GET',
  `${OPTIMISATION}/settings`,
  (request) => optimisationOf(networkOf(request, request.params.groupId)).settings,
);
route('PUT', `${OPTIMISATION}/settings`, (request) => {
  optimisationOf(networkOf(request, request.params.groupId)).settings = request.body;
  return {};
});

const parameters: Record<string, [rssi: number, coverage: number]> = {
  COMMON: [-75, 2],
  HOTEL: [-70, 1],
  OFFICE: [-68, 3],
};

route('GET', '/service/api/optimize/scene/:scene/params', ({ params }) => {
  const [responeRssi, coverageAreaControl] = parameters[params.scene ?? ''] ?? [];
  if (responeRssi === undefined) throw new Refusal(4000, 'The scene does not exist');
  // With HOTEL the first radio gets -70 and a wall value of -75. The second gets -67 but keeps
  // -75, as that is copied.
  const radio = { responeRssi, coverageAreaControl, responeRssiWall: responeRssi - 5, coverageAreaControlWall: 4 };
  return { data: { radio1: radio, radio2: { ...radio, responeRssi: responeRssi + 3 } } };
});

// Networks with an access controller scan at once or at `scheduleTime`. `state` is undefined before the scan, 0 during
// it, then 2, or 3 if it has failed.

const controllerOf = (request: SimulatedCloudRequest) => {
  const network = networkOf(request, request.params.groupId);
  const isThere = devicesOf(request.world, network).some(({ productType }) => productType === 'AC');
  return { network, scans: optimisationOf(network).scans as Doc[], isThere };
};

route('GET', `${OPTIMISATION}/controller`, (request) => {
  const { scans, isThere } = controllerOf(request);
  return isThere ? { rrmOperates: scans } : {};
});

route('POST', `${OPTIMISATION}/controller`, (request) => {
  const { world, body } = request;
  const { network, scans } = controllerOf(request);
  demandWriting(request, network);
  const now = world.clock.now();
  // A time equal to now is refused as well; without a time the scan begins at once.
  if (body.scheduleTime && body.scheduleTime <= now) throw new Refusal(4000, 'The time is over');
  const scan: Doc = { id: `${world.nextId()}`, createTime: now, scheduleTime: body.scheduleTime };
  scans.unshift(scan);
  const begin = () => {
    // Deleting doesn't stop the clock, so a removed scan is noticed here. The list must be read
    // afresh, because deletion puts a new array in place of `scans`.
    if (!optimisationOf(network).scans.includes(scan)) return;
    scan.state = 0;
    world.clock.after(RUN_MS, () => {
      const isFailed = !!network.documents.rrmFails;
      moveRadios(accessPointsOf(world, network), isFailed);
      Object.assign(scan, { state: isFailed ? 3 : 2, updateTime: world.clock.now() });
    });
  };
  if (body.scheduleTime) world.clock.after(body.scheduleTime - now, begin);
  else begin();
  return {};
});

route('DELETE', `${OPTIMISATION}/controller`, (request) => {
  const { network, scans } = controllerOf(request);
  // Removes only scans that haven't begun. The test is for undefined, since 0 means a scan is
  // going on.
  optimisationOf(network).scans = scans.filter(({ state }) => state !== undefined);
  return {};
});
