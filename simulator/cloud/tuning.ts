/*
 * Serves the radio tuning of a LAN: whether its devices can take part, the start, the progress,
 * the result and the weekly schedule. The tuning itself runs in `../tuning`; these routes find the
 * LAN through a device's serial number and reshape what that module returns. A refused start
 * leaves its reason in the LAN's document `tuningUnneeded`, where the state route finds it, so
 * start and state must agree on that document.
 */
import { isUp, lanOf } from '../air';
import { demandOnlineDevice, demandWriting, deviceOf, devicesOf, lanOfNetwork, networkOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { beginTuning, lastTuningOf, obstacleAt, tuningStateOf } from '../tuning';
import type { Device } from '../world';

const FIRMWARE_TOO_OLD = 12107;

/** Tells whether a device can't take part for this reason, by its document `tuning`. */
const isUnfit = (device: Device, why: 'old' | 'never') => device.documents.tuning === why;

route('GET', '/service/api/ovra/zar/master', (request) => {
  const { world, query } = request;
  const network = networkOf(request, query.groupId);
  const main = lanOfNetwork(world, network.lnid)?.mainSn;
  const master = world.devices.find(({ serialNumber }) => serialNumber === main);
  // Without a main device that is up there is nothing to ask, so the answer is empty instead of an
  // error. This must come before the version check, which needs a master.
  if (!master || !isUp(world, master)) return { data: { allApSupport: false, apDetails: [] } };
  if (isUnfit(master, 'old')) throw new Refusal(FIRMWARE_TOO_OLD, '主设备版本过低，请先升级');
  // Devices with at least one radio count as access points; the others don't influence
  // `allApSupport`.
  const accessPoints = devicesOf(world, network).filter(({ radios }) => radios.length);
  const apDetails = accessPoints.map((device) => ({
    serialNumber: device.serialNumber,
    versionSupport: !isUnfit(device, 'old'),
    productSupport: !isUnfit(device, 'never'),
  }));
  const allApSupport = apDetails.every(({ versionSupport, productSupport }) => versionSupport && productSupport);
  return { data: { master: main, allApSupport, apDetails } };
});

/**
 * Demands the right to write to the network before it looks at the device, which must be online.
 * The LAN comes from the device, not from the network.
 */
const demandLan = (request: SimulatedCloudRequest) => {
  demandWriting(request, networkOf(request, request.query.groupId));
  return lanOf(request.world, demandOnlineDevice(request, request.query.sn));
};

const reasons = { many: '组网设备过多', few: '只有一台AP，无需调优' };

route('POST', '/service/api/ovra/zar/start', (request) => {
  const { world } = request;
  const lan = demandLan(request);
  const obstacle = obstacleAt(world, lan);
  // Written at every start: without an obstacle it takes the falsy value of `obstacle`, which
  // clears the reason of an earlier attempt. Otherwise the state would go on saying NO_NEED during
  // a new run.
  lan.documents.tuningUnneeded = obstacle && { reason: reasons[obstacle] };
  if (!obstacle) beginTuning(world, lan);
  // The answer is the same whether tuning began or not; the phone learns of an obstacle from the
  // state route.
  return {};
});

route('GET', '/service/api/ovra/zar/state', (request) => {
  const { world, query } = request;
  networkOf(request, query.groupId);
  const lan = lanOf(world, deviceOf(request, query.sn));
  // `status` is taken out of the rest, so that spreading `degrees` below can't overwrite NO_NEED.
  const { status, ...degrees } = tuningStateOf(world, lan);
  // Without an earlier run the three fields about it are left out altogether, not sent as zero.
  const lastResult = lastTuningOf(lan);
  const checkRet = lan.documents.tuningUnneeded;
  return {
    data: {
      isRunning: /^(CMD_|SCAN|CALCU_)/.test(status),
      status: checkRet ? 'NO_NEED' : status,
      ...degrees,
      scanEstimateTime: 2,
      algEstimateTime: 1,
      ...(checkRet && { checkRet: JSON.stringify(checkRet) }),
      ...(lastResult && {
        optimizeApnum: lastResult.points.length,
        percent: lastResult.percent,
        runEndTime: lastResult.endedAt,
      }),
    },
  };
});

route('GET', '/service/api/ovra/zar/result', (request) => {
  networkOf(request, request.query.groupId);
  const lastResult = lastTuningOf(lanOf(request.world, deviceOf(request, request.query.sn)));
  // Gives one row per radio, not per device: a point with two radios and one with three make five
  // rows. Before the first run the list is empty.
  return {
    data: (lastResult?.points ?? []).flatMap(({ device, radios }) =>
      radios.map((radio) => ({ sn: device.serialNumber, ...radio })),
    ),
  };
});

// The schedule, from the device's document `zar_time`, whose values are texts.

route('GET', '/service/api/zartime/:sn', (request) => {
  // A device without a schedule is shown as switched off, with week 7 and 03:00 as the values to
  // begin with.
  const { enable = '0', week = '7', time = '03:00' } = deviceOf(request, request.params.sn).documents.zar_time ?? {};
  return { data: { enable: Number(enable), week: Number(week), time } };
});

route('POST', '/service/api/zartime/:sn', (request) => {
  demandWriting(request, networkOf(request, request.query.groupId));
  const { enable, week, time } = request.body;
  // Numbers become texts here and numbers again in the GET route: `week` 3 is stored as '3' and
  // read as 3. `time` is stored as it comes. The whole document is replaced, so each call must
  // bring all three values.
  demandOnlineDevice(request, request.params.sn).documents.zar_time = { enable: `${enable}`, week: `${week}`, time };
  return {};
});
