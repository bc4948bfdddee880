import { lanOf } from '../air';
import { deviceOf, networkOf, writable } from '../cloudWorld';
import { trafficNow } from '../device/state';
import { linesOf } from '../internetLines';
import { route, type SimulatedCloudRequest } from '../routes';
import type { Device, World } from '../world';
import { clientsOfNetwork } from './clients';
import { trafficOf } from './networks';

const DEFAULT_STEP_MS = 5 * 60 * 1000;

/**
 * Returns `count` points up to now, `step` ms apart; by default those of the last day. `busy` is low at night and high in
 * the evening, and the same at each call.
 */
const series = <T>(
  world: World,
  make: (time: number, busy: number) => T,
  [step, count] = [DEFAULT_STEP_MS, 288],
): T[] => {
  const last = Math.floor(world.clock.now() / step) * step;
  return Array.from({ length: count }, (_, i) => {
    const time = last - (count - 1 - i) * step;
    const hour = (time / 3600000 + 8) % 24;
    const busy = 0.15 + 0.85 * Math.max(0, Math.sin(((hour - 6) / 18) * Math.PI)) ** 1.5;
    return make(time, busy * (0.85 + 0.15 * Math.sin(time / 1e6)));
  });
};

const ofNetwork = (request: SimulatedCloudRequest) => {
  const { up, down } = trafficOf(request.world, networkOf(request, request.body.buildingId));
  const megabits = (rate: number, busy: number) => Number(((rate * busy) / 1e6).toFixed(2));
  return {
    list: series(request.world, (timeStamp, busy) => ({
      timeStamp,
      txRate: megabits(up, busy),
      rxRate: megabits(down, busy),
    })),
  };
};
route('POST', '/logbiz/api/network/flowtrend', ofNetwork);
route('POST', '/logbiz/api/network/flowtrend/hour', ofNetwork);

/** The time between two points and their number, by `type`. */
const scales: Record<string, [number, number]> = { week: [60 * 60 * 1000, 168], month: [6 * 60 * 60 * 1000, 120] };

/** Returns the part of the traffic on a line; 1 for "all". */
const shareOf = (request: SimulatedCloudRequest, device: Device, line = 'all') => {
  if (/^(all|global)$/.test(line)) return 1;
  const network = request.world.networks.find(({ lnid }) => lnid === device.networkId);
  return (network && linesOf(request.world, network).find(({ alias }) => alias === line)?.share) ?? 0;
};

const ofGateway = (request: SimulatedCloudRequest) => {
  const { sn, intfShort, start = 0, end = Number.POSITIVE_INFINITY, type = '' } = request.query;
  const device = deviceOf(request, sn);
  const { up, down } = trafficNow(
    request.world,
    lanOf(request.world, device),
    device.productType === 'AP' ? device : undefined,
  );
  const share = shareOf(request, device, intfShort);
  const points = series(
    request.world,
    (gatherTime, busy) => {
      const [out, into] = [up, down].map((rate) => Math.round(rate * share * busy));
      return { gatherTime, intfName: 'all', outputRate: out, inputRate: into, maxPassOut: out, maxPassIn: into };
    },
    scales[type],
  );
  return {
    data: share ? points.filter(({ gatherTime }) => gatherTime >= Number(start) && gatherTime <= Number(end)) : [],
  };
};
route('GET', '/logbiz/api/vu/flowtrend', ofGateway);
route('GET', '/logbiz/api/gateway/flowtrend', ofGateway);

const experience = (request: SimulatedCloudRequest, groupId: unknown) => {
  const count = clientsOfNetwork(request.world, networkOf(request, groupId)).length;
  return series(request.world, (time, busy) => {
    const all = Math.round(count * busy);
    const bad = Math.round(all * 0.04);
    const middle = Math.round(all * 0.16);
    const fine = all - bad - middle;
    return {
      updateTime: time,
      storageTimestamp: time,
      fineCount: fine,
      middleCount: middle,
      badCount: bad,
      videoCount: fine,
    };
  });
};
route('POST', '/logbiz/api/network/experience', (request) => ({ list: experience(request, request.body.buildingId) }));
route('GET', '/logbiz/api/network/:groupId/experience', (request) => ({
  data: experience(request, request.params.groupId).map((point) => ({ ...point, fineCount: point.middleCount })),
}));

// The bandwidth from which the user wants to be warned.
route('GET', '/ovraapp/bandwidth', (request) => ({
  bandwidth: deviceOf(request, request.query.sn).documents.alarmBandwidth ?? 0,
}));
route('POST', '/ovraapp/bandwidth', (request) => {
  writable(request, deviceOf(request, request.body.deviceSn)).documents.alarmBandwidth = Number(request.body.bandwidth);
  return {};
});

route('GET', '/service/api/smartscene/bandwidth/config', (request) => {
  const wanList = linesOf(request.world, networkOf(request, request.query.group_id)).map(
    ({ share: _share, ...line }) => line,
  );
  return { wanList, wanNum: wanList.length, totalMbps: wanList.reduce((sum, { download }) => sum + download, 0) };
});
