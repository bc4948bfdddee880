import type { Series } from '#/components/chart/LiveChart';
import { formatDateTime } from '#/core/helpers/format';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { findPoint } from '#/features/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { wifi } from '#/platform/wifi';
import { ping } from '#/services/device/measurement';
import { checkWifiConnect, readJoinedPoint } from '#/services/device/phoneWifi';
import { nameOfPoint } from '../nameOfPoint';
import { checkNetChannel, checkNetUpgrade, unreadStatus } from './deviceStatus';
import type { NetCheckOutage, NetCheckRoamEvent, NetCheckSpotResult, NetCheckTest, NetDeviceStatus } from './walkTypes';

type CheckState = {
  /** "dropped": on no Wi-Fi. "changed": on a Wi-Fi of another network. */
  connectStatus: 'normal' | 'dropped' | 'changed';
  connectSsid: string;
  /** In dBm. */
  connectSsidRssi?: number;
  signal: Series;
  /** Null if the gateway did not answer. */
  pings: Series<number | null>;
  historyRoaming: NetCheckRoamEvent[];
  speedTestResult: NetCheckSpotResult[];
};

/** A change of access point that takes no longer is a good one. */
const SAMPLE_INTERVAL_MS = 1000;
const CHART_POINTS = 60;
/** Four hours. */
const MAX_SAMPLES = 14400;
/** The walk is saved on the way, because the user may close the application. */
const SAMPLES_PER_SAVE = 15;
/** A ping that takes longer counts as lost. */
const MAX_PING_MS = 1000;
/** After such a gap between two samples the phone must have been asleep. */
const SLEEP_GAP_MS = 5000;

const none = { times: [], values: [] };
const withPoint = <Value>({ times, values }: Series<Value>, value: Value): Series<Value> => ({
  times: [...times, formatDateTime(Date.now(), 'hh:mm:ss')].slice(-CHART_POINTS),
  values: [...values, value].slice(-CHART_POINTS),
});

const pingGateway = async () => {
  const address = await wifi.getGateWay();
  const delay = (await Promise.race([ping(address, 1), commonDelay(MAX_PING_MS)]))?.delay ?? -1;
  return delay < 0 || delay >= MAX_PING_MS ? null : delay;
};

/**
 * Follows the phone through a building: its signal, the gateway's answers, and each change of access point. `keep` regularly gets
 * the results so far. `begun`: an earlier walk to continue.
 */
export const createCheck = (
  network: NetworkRecord,
  keep: (soFar: NetCheckTest) => void,
  begun?: NetCheckTest,
  pause = SAMPLE_INTERVAL_MS,
) => {
  let state: CheckState = {
    connectStatus: 'normal',
    connectSsid: network.mainSsid ?? '',
    signal: none,
    pings: none,
    historyRoaming: begun?.historyRoaming ?? [],
    speedTestResult: begun?.speedTestResult ?? [],
  };
  const listeners = new Set<() => void>();
  const set = (change: Partial<CheckState>) => {
    state = { ...state, ...change };
    for (const listener of listeners) listener();
  };

  const begin = begun?.checkStart.time ?? Date.now();
  const rssiAllyData = [...(begun?.rssiAllyData ?? [])];
  const outages = [...(begun?.outages ?? [])];
  const failedSpots = [...(begun?.failedSpots ?? [])];
  const pointNames = { ...begun?.pointNames };
  let netDeviceStatus = unreadStatus();
  const learn = (change: Partial<NetDeviceStatus>) => {
    netDeviceStatus = { ...netDeviceStatus, ...change };
  };
  let seen: Pick<NetCheckRoamEvent, 'prevMoment' | 'prevBssid' | 'prevRssi' | 'prevChannel'> | undefined;
  let outage: NetCheckOutage | undefined;
  let sampled = 0;
  let loop: StopFlag = { stop: true };

  const forget = () => {
    seen = undefined;
    outage = undefined;
  };

  /** Returns the time. After a sleep, forgets the last access point, because the phone may have been carried elsewhere. */
  const tick = () => {
    const now = Date.now();
    if (now - sampled > pause + SLEEP_GAP_MS) forget();
    sampled = now;
    return now;
  };

  const learnName = async (bssid: string) => {
    const point = pointNames[bssid] ? null : await findPoint(network, bssid).catch(() => null);
    if (point) pointNames[bssid] = nameOfPoint(point.aliasName, point.product_class, point.serial_num);
  };

  const follow = (bssid: string, rssi?: number, channel?: number) => {
    const now = Date.now();
    if (seen?.prevBssid !== bssid) learnName(bssid);
    if (!seen || seen.prevBssid === bssid) {
      seen = { prevMoment: now, prevBssid: bssid, prevRssi: rssi, prevChannel: channel };
      return;
    }
    const roam: NetCheckRoamEvent = {
      type: 'roaming',
      ...seen,
      nextMoment: now,
      nextBssid: bssid,
      nextRssi: rssi,
      nextChannel: channel,
      packetLoss: Math.round((now - seen.prevMoment) / pause),
    };
    seen = undefined;
    set({ historyRoaming: [...state.historyRoaming, roam] });
  };

  const sample = async (stopFlag: StopFlag) => {
    const { code, success, linkSSID } = await checkWifiConnect(network.ssidList, network.mainSsid);
    if (stopFlag.stop) return;
    const now = tick();
    if (outage) outage.to = now;
    if (!success) {
      if (!outage) {
        outage = { from: now, to: now };
        outages.push(outage);
      }
      // After a visit to another network's Wi-Fi, a new access point is no roaming. After a gap without any Wi-Fi, it is.
      if (code !== -1) seen = undefined;
      return set({ connectStatus: code === -1 ? 'dropped' : 'changed', connectSsidRssi: undefined });
    }
    outage = undefined;
    const { signal, bssid, channel } = await readJoinedPoint();
    if (stopFlag.stop) return;
    tick();
    set({ connectStatus: 'normal', connectSsid: linkSSID });
    if (signal !== undefined) {
      rssiAllyData.push(signal);
      if (rssiAllyData.length > MAX_SAMPLES) rssiAllyData.shift();
      set({ connectSsidRssi: signal, signal: withPoint(state.signal, signal) });
    }
    if (bssid) follow(bssid, signal, channel);
    pingGateway().then(
      (delay) => stopFlag.stop || set({ pings: withPoint(state.pings, delay) }),
      () => {},
    );
  };

  /** Returns the results so far. */
  const result = (): NetCheckTest => ({
    netDeviceStatus,
    checkStart: { type: 'checkStart', time: begin },
    checkEnd: { type: 'checkEnd', time: Date.now() },
    historyRoaming: state.historyRoaming,
    speedTestResult: state.speedTestResult,
    rssiAllyData: [...rssiAllyData],
    outages: [...outages],
    failedSpots: [...failedSpots],
    pointNames: { ...pointNames },
  });

  const run = async (stopFlag: StopFlag) => {
    for (let count = 1; !stopFlag.stop; count++) {
      const next = Date.now() + pause;
      await sample(stopFlag).catch((error) => console.log('nothing measured', `${error}`));
      if (count % SAMPLES_PER_SAVE === 0 && !stopFlag.stop) keep(result());
      await commonDelay(Math.max(next - Date.now(), 0));
    }
  };

  const stop = () => {
    loop.stop = true;
    forget();
  };

  return {
    get: () => state,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    readDevices: () =>
      Promise.all([
        checkNetUpgrade(network).then((upgradeInfo) => learn({ upgradeInfo })),
        checkNetChannel(network).then((aplist) => learn({ aplist })),
      ]),
    start: () => {
      stop();
      loop = { stop: false };
      run(loop);
    },
    stop,
    addSpot: (spot: NetCheckSpotResult) => {
      set({ speedTestResult: [...state.speedTestResult, spot] });
      keep(result());
    },
    addFailedSpot: () => void failedSpots.push(Date.now()),
    result,
  };
};
