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

/** A change of access point within this time is a good one. */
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

const noPoints = { times: [], values: [] };
const withPoint = <Value>({ times, values }: Series<Value>, value: Value): Series<Value> => ({
  times: [...times, formatDateTime(Date.now(), 'hh:mm:ss')].slice(-CHART_POINTS),
  values: [...values, value].slice(-CHART_POINTS),
});

/** Returns the gateway's delay in milliseconds, or null if it doesn't answer in time. */
const pingGateway = async () => {
  const address = await wifi.getGateWay();
  const delay = (await Promise.race([ping(address, 1), commonDelay(MAX_PING_MS)]))?.delay ?? -1;
  return delay < 0 || delay >= MAX_PING_MS ? null : delay;
};

/**
 * Creates a check that follows the phone through a building, and records its signal, the gateway's answers and each
 * change of access point. `save` regularly gets the results so far. `earlierWalk`: the results of an unfinished check,
 * which this one continues. `interval`: milliseconds between two samples.
 */
export const createCheck = (
  network: NetworkRecord,
  save: (progress: NetCheckTest) => void,
  earlierWalk?: NetCheckTest,
  interval = SAMPLE_INTERVAL_MS,
) => {
  let state: CheckState = {
    connectStatus: 'normal',
    connectSsid: network.mainSsid ?? '',
    signal: noPoints,
    pings: noPoints,
    historyRoaming: earlierWalk?.historyRoaming ?? [],
    speedTestResult: earlierWalk?.speedTestResult ?? [],
  };
  const listeners = new Set<() => void>();
  const changeState = (change: Partial<CheckState>) => {
    state = { ...state, ...change };
    for (const listener of listeners) listener();
  };

  const startedAt = earlierWalk?.checkStart.time ?? Date.now();
  const rssiAllyData = [...(earlierWalk?.rssiAllyData ?? [])];
  const outages = [...(earlierWalk?.outages ?? [])];
  const failedSpots = [...(earlierWalk?.failedSpots ?? [])];
  const pointNames = { ...earlierWalk?.pointNames };
  let netDeviceStatus = unreadStatus();
  const changeDeviceStatus = (change: Partial<NetDeviceStatus>) => {
    netDeviceStatus = { ...netDeviceStatus, ...change };
  };
  let lastPoint: Pick<NetCheckRoamEvent, 'prevMoment' | 'prevBssid' | 'prevRssi' | 'prevChannel'> | undefined;
  let outage: NetCheckOutage | undefined;
  let sampledAt = 0;
  let currentLoop: StopFlag = { stop: true };

  const forgetLastPoint = () => {
    lastPoint = undefined;
    outage = undefined;
  };

  /**
   * Notes the time of a sample, and returns it. After a sleep, forgets the last access point, because the phone may
   * have been carried elsewhere.
   */
  const noteSample = () => {
    const now = Date.now();
    if (now - sampledAt > interval + SLEEP_GAP_MS) forgetLastPoint();
    sampledAt = now;
    return now;
  };

  const readPointName = async (bssid: string) => {
    const point = pointNames[bssid] ? null : await findPoint(network, bssid).catch(() => null);
    if (point) pointNames[bssid] = nameOfPoint(point.aliasName, point.product_class, point.serial_num);
  };

  /**
   * Notes the access point that the phone is on now. If another one was noted before, records the change instead. Only
   * the next sample then notes the new one.
   */
  const notePoint = (bssid: string, rssi?: number, channel?: number) => {
    const now = Date.now();
    if (lastPoint?.prevBssid !== bssid) readPointName(bssid);
    if (!lastPoint || lastPoint.prevBssid === bssid) {
      lastPoint = { prevMoment: now, prevBssid: bssid, prevRssi: rssi, prevChannel: channel };
      return;
    }
    const roam: NetCheckRoamEvent = {
      type: 'roaming',
      ...lastPoint,
      nextMoment: now,
      nextBssid: bssid,
      nextRssi: rssi,
      nextChannel: channel,
      // Counts each interval between the two samples as a lost packet.
      packetLoss: Math.round((now - lastPoint.prevMoment) / interval),
    };
    lastPoint = undefined;
    changeState({ historyRoaming: [...state.historyRoaming, roam] });
  };

  /** Records that the phone is off the network's Wi-Fi. `isOnOtherWifi`: it is on the Wi-Fi of another network. */
  const noteOutage = (now: number, isOnOtherWifi: boolean) => {
    if (!outage) {
      outage = { from: now, to: now };
      outages.push(outage);
    }
    // After a visit to another network's Wi-Fi, a new access point is no roaming. After a gap without any Wi-Fi, it is.
    if (isOnOtherWifi) lastPoint = undefined;
    changeState({ connectStatus: isOnOtherWifi ? 'changed' : 'dropped', connectSsidRssi: undefined });
  };

  /**
   * Measures once: on which Wi-Fi the phone is and, if it is the network's, its signal, its access point and the
   * gateway's delay.
   */
  const sample = async (stopFlag: StopFlag) => {
    const { code, success, linkSSID } = await checkWifiConnect(network.ssidList, network.mainSsid);
    if (stopFlag.stop) return;
    const now = noteSample();
    if (outage) outage.to = now;
    // -1: the phone is on no Wi-Fi.
    const isOnOtherWifi = !success && code !== -1;
    if (!success) return noteOutage(now, isOnOtherWifi);
    outage = undefined;
    const { signal, bssid, channel } = await readJoinedPoint();
    if (stopFlag.stop) return;
    // The phone may have slept since the first note.
    noteSample();
    changeState({ connectStatus: 'normal', connectSsid: linkSSID });
    if (signal !== undefined) {
      rssiAllyData.push(signal);
      if (rssiAllyData.length > MAX_SAMPLES) rssiAllyData.shift();
      changeState({ connectSsidRssi: signal, signal: withPoint(state.signal, signal) });
    }
    if (bssid) notePoint(bssid, signal, channel);
    pingGateway().then(
      (delay) => stopFlag.stop || changeState({ pings: withPoint(state.pings, delay) }),
      () => {},
    );
  };

  /** Returns the results so far. */
  const result = (): NetCheckTest => ({
    netDeviceStatus,
    checkStart: { type: 'checkStart', time: startedAt },
    checkEnd: { type: 'checkEnd', time: Date.now() },
    historyRoaming: state.historyRoaming,
    speedTestResult: state.speedTestResult,
    rssiAllyData: [...rssiAllyData],
    outages: [...outages],
    failedSpots: [...failedSpots],
    pointNames: { ...pointNames },
  });

  const sampleUntilStopped = async (stopFlag: StopFlag) => {
    for (let count = 1; !stopFlag.stop; count++) {
      const nextSampleAt = performance.now() + interval;
      await sample(stopFlag).catch((error) => console.log('nothing measured', `${error}`));
      if (count % SAMPLES_PER_SAVE === 0 && !stopFlag.stop) save(result());
      await commonDelay(Math.max(nextSampleAt - performance.now(), 0));
    }
  };

  const stop = () => {
    currentLoop.stop = true;
    forgetLastPoint();
  };

  return {
    get: () => state,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    readDevices: () =>
      Promise.all([
        checkNetUpgrade(network).then((upgradeInfo) => changeDeviceStatus({ upgradeInfo })),
        checkNetChannel(network).then((aplist) => changeDeviceStatus({ aplist })),
      ]),
    start: () => {
      stop();
      currentLoop = { stop: false };
      sampleUntilStopped(currentLoop);
    },
    stop,
    addSpot: (spot: NetCheckSpotResult) => {
      changeState({ speedTestResult: [...state.speedTestResult, spot] });
      save(result());
    },
    addFailedSpot: () => void failedSpots.push(Date.now()),
    result,
  };
};
