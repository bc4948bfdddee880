import { lanOf } from '../air';
import { demandWritableDevice, deviceOf, networkOf } from '../cloudWorld';
import { trafficAt } from '../device/state';
import { linesOf } from '../internetLines';
import { route, type SimulatedCloudRequest } from '../routes';
import type { Device, World } from '../world';
import { clientsOfNetwork } from './clients';
import { trafficOf } from './networks';

const HOUR_MS = 3600000;
/** That of the networks, in hours. */
const TIME_ZONE = 8;
const DEFAULT_STEP_MS = 5 * 60 * 1000;

/**
 * Returns `count` points up to now, `step` ms apart; by default those of the last day. `load`, from 0 to 1, is low at
 * night and high in the evening, and the same at each call.
 */
const seriesUntilNow = <T>(
  world: World,
  makePoint: (time: number, load: number) => T,
  [step, count] = [DEFAULT_STEP_MS, 288],
): T[] => {
  const lastTime = Math.floor(world.clock.now() / step) * step;
  return Array.from({ length: count }, (_, i) => {
    const time = lastTime - (count - 1 - i) * step;
    const hour = (time / HOUR_MS + TIME_ZONE) % 24;
    const load = 0.15 + 0.85 * Math.max(0, Math.sin(((hour - 6) / 18) * Math.PI)) ** 1.5;
    return makePoint(time, load * (0.85 + 0.15 * Math.sin(time / 1e6)));
  });
};

/** Answers with the traffic of a network in the last day, in Mbps. */
const answerNetworkTraffic = (request: SimulatedCloudRequest) => {
  const { up, down } = trafficOf(request.world, networkOf(request, request.body.buildingId));
  const toMegabits = (rate: number, load: number) => Number(((rate * load) / 1e6).toFixed(2));
  return {
    list: seriesUntilNow(request.world, (timeStamp, load) => ({
      timeStamp,
      txRate: toMegabits(up, load),
      rxRate: toMegabits(down, load),
    })),
  };
};
route('POST', '/logbiz/api/network/flowtrend', answerNetworkTraffic);
route('POST', '/logbiz/api/network/flowtrend/hour', answerNetworkTraffic);

/** The time between two points and their number, by `type`. */
const scales: Record<string, [number, number]> = { week: [60 * 60 * 1000, 168], month: [6 * 60 * 60 * 1000, 120] };

/** Returns the part of the traffic on a line; 1 for "all". */
const shareOf = (request: SimulatedCloudRequest, device: Device, line = 'all') => {
  if (/^(all|global)$/.test(line)) return 1;
  const network = request.world.networks.find(({ lnid }) => lnid === device.networkId);
  return (network && linesOf(request.world, network).find(({ alias }) => alias === line)?.share) ?? 0;
};

/**
 * Answers with the traffic of a device in the last day, week or month, in bit/s: all of it, or that of one Internet
 * line (`intfShort`).
 */
const answerGatewayTraffic = (request: SimulatedCloudRequest) => {
  const { sn, intfShort, start = 0, end = Number.POSITIVE_INFINITY, type = '' } = request.query;
  const device = deviceOf(request, sn);
  const { up, down } = trafficAt(
    request.world,
    lanOf(request.world, device),
    device.productType === 'AP' ? device : undefined,
  );
  const share = shareOf(request, device, intfShort);
  const points = seriesUntilNow(
    request.world,
    (gatherTime, load) => {
      const [outputRate, inputRate] = [up, down].map((rate) => Math.round(rate * share * load));
      return { gatherTime, intfName: 'all', outputRate, inputRate, maxPassOut: outputRate, maxPassIn: inputRate };
    },
    scales[type],
  );
  return {
    data: share ? points.filter(({ gatherTime }) => gatherTime >= Number(start) && gatherTime <= Number(end)) : [],
  };
};
route('GET', '/logbiz/api/vu/flowtrend', answerGatewayTraffic);
route('GET', '/logbiz/api/gateway/flowtrend', answerGatewayTraffic);

/** Returns how many clients had a good, fair or bad connection, every five minutes of the last day. */
const experienceOf = (request: SimulatedCloudRequest, groupId: unknown) => {
  const count = clientsOfNetwork(request.world, networkOf(request, groupId)).length;
  return seriesUntilNow(request.world, (time, load) => {
    const clientCount = Math.round(count * load);
    const bad = Math.round(clientCount * 0.04);
    const middle = Math.round(clientCount * 0.16);
    const fine = clientCount - bad - middle;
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
route('POST', '/logbiz/api/network/experience', (request) => ({
  list: experienceOf(request, request.body.buildingId),
}));
route('GET', '/logbiz/api/network/:groupId/experience', (request) => ({
  data: experienceOf(request, request.params.groupId).map((point) => ({ ...point, fineCount: point.middleCount })),
}));

// The bandwidth from which the user wants to be warned.
route('GET', '/ovraapp/bandwidth', (request) => ({
  bandwidth: deviceOf(request, request.query.sn).documents.alarmBandwidth ?? 0,
}));
route('POST', '/ovraapp/bandwidth', (request) => {
  demandWritableDevice(request, deviceOf(request, request.body.deviceSn)).documents.alarmBandwidth = Number(
    request.body.bandwidth,
  );
  return {};
});

route('GET', '/service/api/smartscene/bandwidth/config', (request) => {
  const wanList = linesOf(request.world, networkOf(request, request.query.group_id)).map(
    ({ share: _share, ...line }) => line,
  );
  return { wanList, wanNum: wanList.length, totalMbps: wanList.reduce((sum, { download }) => sum + download, 0) };
});
