import { lanOf } from '../air';
import { deviceOf, networkOf, writable } from '../cloudWorld';
import { trafficNow } from '../device/state';
import { type CloudAsk, route } from '../routes';
import type { World } from '../world';
import { clientsOfNetwork } from './clients';
import { trafficOf } from './networks';

const STEP = 5 * 60 * 1000;

/** Every five minutes of the last day: quiet at night, busy in the evening, the same each time one looks. */
const day = <T>(world: World, make: (time: number, busy: number) => T): T[] => {
  const last = Math.floor(world.clock.now() / STEP) * STEP;
  return Array.from({ length: 288 }, (_, i) => {
    const time = last - (287 - i) * STEP;
    const hour = (time / 3600000 + 8) % 24;
    const busy = 0.15 + 0.85 * Math.max(0, Math.sin(((hour - 6) / 18) * Math.PI)) ** 1.5;
    return make(time, busy * (0.85 + 0.15 * Math.sin(time / 1e6)));
  });
};

const ofNetwork = (ask: CloudAsk) => {
  const { up, down } = trafficOf(ask.world, networkOf(ask, ask.body.buildingId));
  const megabits = (rate: number, busy: number) => Number(((rate * busy) / 1e6).toFixed(2));
  return {
    list: day(ask.world, (timeStamp, busy) => ({
      timeStamp,
      txRate: megabits(up, busy),
      rxRate: megabits(down, busy),
    })),
  };
};
route('POST', '/logbiz/api/network/flowtrend', ofNetwork);
route('POST', '/logbiz/api/network/flowtrend/hour', ofNetwork);

const ofGateway = (ask: CloudAsk) => {
  const device = deviceOf(ask, ask.query.sn);
  const { up, down } = trafficNow(
    ask.world,
    lanOf(ask.world, device),
    device.productType === 'AP' ? device : undefined,
  );
  return {
    data: day(ask.world, (gatherTime, busy) => {
      const [out, into] = [Math.round(up * busy), Math.round(down * busy)];
      return { gatherTime, intfName: 'all', outputRate: out, inputRate: into, maxPassOut: out, maxPassIn: into };
    }),
  };
};
route('GET', '/logbiz/api/vu/flowtrend', ofGateway);
route('GET', '/logbiz/api/gateway/flowtrend', ofGateway);

const experience = (ask: CloudAsk, groupId: unknown) => {
  const count = clientsOfNetwork(ask.world, networkOf(ask, groupId)).length;
  return day(ask.world, (time, busy) => {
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
route('POST', '/logbiz/api/network/experience', (ask) => ({ list: experience(ask, ask.body.buildingId) }));
route('GET', '/logbiz/api/network/:groupId/experience', (ask) => ({
  data: experience(ask, ask.params.groupId).map((point) => ({ ...point, fineCount: point.middleCount })),
}));

// The bandwidth from which the user wants to be warned.
route('GET', '/ovraapp/bandwidth', (ask) => ({ bandwidth: deviceOf(ask, ask.query.sn).documents.alarmBandwidth ?? 0 }));
route('POST', '/ovraapp/bandwidth', (ask) => {
  writable(ask, deviceOf(ask, ask.body.deviceSn)).documents.alarmBandwidth = Number(ask.body.bandwidth);
  return {};
});

route('GET', '/service/api/smartscene/bandwidth/config', (ask) => {
  const network = networkOf(ask, ask.query.group_id);
  network.documents.wanLines ??= [
    {
      alias: 'WAN',
      intfName: 'wan',
      wanName: 'WAN',
      ip: '198.51.100.27',
      mask: '255.255.255.0',
      isp: 'Northline',
      upload: 100,
      download: 500,
    },
  ];
  return { wanList: network.documents.wanLines, wanNum: network.documents.wanLines.length, totalMbps: 500 };
});
