import { devicesOf, mayWrite, networkOf, networksOf, onlineStatus } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Device, Doc, Network, World } from '../world';

// The cloud optimises the radios of access points of the type AP. The network's document `rrm` has the runs; `rrmFails`
// makes them fail.

const RUN_MS = 60000;
const lows = [1, 6, 11];
const highs = [36, 149, 44, 157];

const stateOf = (network: Network): Doc => {
  network.documents.rrm ??= {
    runs: [],
    scans: [],
    scan: { isTriggerScanByFirstOnline: false },
    settings: { scene: 'COMMON', optimizeEnable: false },
  };
  return network.documents.rrm;
};

const pointsOf = (world: World, network: Network) =>
  devicesOf(world, network).filter(
    (device) => device.productType === 'AP' && device.radios.length && onlineStatus(world, device) === 'ON',
  );

/** Returns the channel of each radio and a better one, and moves the radio there unless `isFailed`. */
const moved = (points: Device[], isFailed: boolean) =>
  points.flatMap((device, index) =>
    device.radios.map((radio, band) => {
      const [advised] = band ? highs.slice(index % 4) : lows.slice(index % 3);
      const row = { ap_sn: device.serialNumber, channel: radio.channel, channel_adv_not_only_tl: advised };
      if (!isFailed) Object.assign(radio, { channel: advised, chutil: Math.max(4, radio.chutil - 12) });
      return row;
    }),
  );

const base = '/service/api/optimize/group/:groupId';

route('POST', '/radio/optimize/auto/group/:groupId/key/:key', (request) => {
  const { world, params } = request;
  const network = mayWrite(request, networkOf(request, params.groupId));
  if (!pointsOf(world, network).length) throw new Refusal(4005, '网点下无在线设备');
  const { runs } = stateOf(network);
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
  world.clock.after(RUN_MS, () => {
    const isFailed = !!network.documents.rrmFails;
    const list = moved(pointsOf(world, network), isFailed);
    Object.assign(run, { list, rrmStatus: isFailed ? 'failed' : 'complete', updateTime: world.clock.now() });
  });
  return {};
});

route('GET', `${base}/runs`, (request) => {
  const { runs } = stateOf(networkOf(request, request.params.groupId));
  return { data: { count: runs.length, list: runs.map(({ list: _, ...run }: Doc) => run) } };
});

route('GET', '/service/api/optimize/run/:id/result', (request) => {
  const run = networksOf(request)
    .flatMap((network): Doc[] => stateOf(network).runs)
    .find(({ trigger }) => trigger === request.params.id);
  return { data: run ? { count: run.list.length, list: run.list } : null };
});

route('GET', `${base}/scan`, (request) => ({ data: stateOf(networkOf(request, request.params.groupId)).scan }));
route('POST', `${base}/scan`, (request) => {
  stateOf(mayWrite(request, networkOf(request, request.params.groupId))).scan = request.body;
  return {};
});

route('GET', `${base}/settings`, (request) => stateOf(networkOf(request, request.params.groupId)).settings);
route('PUT', `${base}/settings`, (request) => {
  stateOf(networkOf(request, request.params.groupId)).settings = request.body;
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
  const radio = { responeRssi, coverageAreaControl, responeRssiWall: responeRssi - 5, coverageAreaControlWall: 4 };
  return { data: { radio1: radio, radio2: { ...radio, responeRssi: responeRssi + 3 } } };
});

// Networks with an access controller scan at once or at `scheduleTime`. `state` is undefined before the scan, 0 during it,
// then 2, or 3 if it has failed.

const controllerOf = (request: SimulatedCloudRequest) => {
  const network = networkOf(request, request.params.groupId);
  const isThere = devicesOf(request.world, network).some(({ productType }) => productType === 'AC');
  return { network, scans: stateOf(network).scans as Doc[], isThere };
};

route('GET', `${base}/controller`, (request) => {
  const { scans, isThere } = controllerOf(request);
  return isThere ? { rrmOperates: scans } : {};
});

route('POST', `${base}/controller`, (request) => {
  const { world, body } = request;
  const { network, scans } = controllerOf(request);
  mayWrite(request, network);
  const now = world.clock.now();
  if (body.scheduleTime && body.scheduleTime <= now) throw new Refusal(4000, 'The time is over');
  const scan: Doc = { id: `${world.nextId()}`, createTime: now, scheduleTime: body.scheduleTime };
  scans.unshift(scan);
  const begin = () => {
    if (!stateOf(network).scans.includes(scan)) return;
    scan.state = 0;
    world.clock.after(RUN_MS, () => {
      const isFailed = !!network.documents.rrmFails;
      moved(pointsOf(world, network), isFailed);
      Object.assign(scan, { state: isFailed ? 3 : 2, updateTime: world.clock.now() });
    });
  };
  if (body.scheduleTime) world.clock.after(body.scheduleTime - now, begin);
  else begin();
  return {};
});

route('DELETE', `${base}/controller`, (request) => {
  const { network, scans } = controllerOf(request);
  stateOf(network).scans = scans.filter(({ state }) => state !== undefined);
  return {};
});
