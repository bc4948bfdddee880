import type { Series } from '#/components/chart/LiveChart';
import { formatDateTime } from '#/core/helpers/format';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { vibrate } from '#/platform/phone';
import { scanRoamingDataFromNimbo } from './accessPoints';
import { createOutbox } from './outbox';
import type { RoamApRecord, RoamingEvent } from './RoamingEvent';
import { readPhone } from './readPhone';
import { createScanner } from './scanner';
import { noPoints, pingValue, windowAround, withSample, withTip } from './series';
import { type Sighting, toEvent, withPoint } from './toEvent';
import { _collectData, _collectDataRoamingCommon, DATA_INTERVAL_SECONDS } from './upload';
import { createVisitedPoints, type VisitedPoint } from './visitedPoints';

export type WalkState = {
  /** "dropped": on no Wi-Fi; "changed": on another network's. */
  connectStatus: 'normal' | 'dropped' | 'changed';
  isPaused: boolean;
  /** In dBm and MHz, if the phone reports them. */
  rssi?: number;
  frequency?: number;
  /** The access point that the phone is on, as soon as it is known. */
  point?: RoamApRecord;
  signal: Series;
  pings: Series;
  /** Oldest first. */
  history: RoamingEvent[];
};

/** A change of access point that is still being measured. */
type OpenChange = { from: Sighting; to: Sighting; samplesAfter: number };

const PACE_MS = {
  sample: DATA_INTERVAL_SECONDS * 1000,
  retry: 3000,
  /** Before the cloud is asked again for an access point that it didn't know. */
  unknown: 10000,
};
const ASLEEP_AFTER_MS = 5000;
const SAMPLES_AFTER_CHANGE = 4;

const timeOf = (moment: number) => formatDateTime(moment, 'hh:mm:ss');

/**
 * Creates a test for which the user walks through a building with his phone. It measures signal and ping every few
 * seconds, records each change of the phone from one access point to the next, and uploads the records. `pace`: how
 * long it waits, in ms.
 */
export const createWalk = (network: NetworkRecord, pace = PACE_MS) => {
  let state: WalkState = {
    connectStatus: 'normal',
    isPaused: true,
    signal: noPoints,
    pings: noPoints,
    history: [],
  };
  const listeners = new Set<() => void>();
  const update = (change: Partial<WalkState>) => {
    state = { ...state, ...change };
    for (const listener of listeners) listener();
  };

  const { scan, close } = createScanner(network.mainSsid);
  const visitedPoints = createVisitedPoints(network, scan, pace.unknown);
  const outbox = createOutbox(pace.retry);
  let lastSighting: Sighting | undefined;
  let openChange: OpenChange | undefined;
  let lastSampleAt = 0;
  let loop: StopFlag = { stop: true };
  let isClosed = false;

  /** Uploads the figures of a change, without the user's comment and scan. */
  const sendFigures = (changeMoment: RoamingEvent['prevMoment']) => {
    const events = state.history.filter(({ prevMoment }) => prevMoment === changeMoment);
    return _collectData(
      network,
      events.map((event) => ({ ...event, scanRoamingData: undefined, roamingTips: [] })),
    );
  };

  /** Asks the cloud for an access point, and adds its name to earlier changes. */
  const identify = async (visitedPoint: VisitedPoint) => {
    const wasKnown = !!visitedPoint.point.serial_num;
    await visitedPoints.identify(visitedPoint);
    const isKnown = !!visitedPoint.point.serial_num;
    if (isKnown && !wasKnown) update({ history: withPoint(state.history, visitedPoint) });
  };

  /**
   * Ends the measurement of the latest change, if it is still under way. Records it, unless there are too few samples.
   */
  const recordChange = () => {
    if (!openChange) return;
    const { from, to } = openChange;
    openChange = undefined;
    const samples = windowAround(state.signal, state.pings, timeOf(to.moment), state.history.at(-1));
    if (!samples) return;
    const event = toEvent(from, to, samples);
    update({ history: [...state.history, event] });
    vibrate();
    outbox.post(`figures ${event.prevMoment}`, () => sendFigures(event.prevMoment));
  };

  /** Notes to which access point the phone is joined. If it is another one than before, a change begins. */
  const noteSighting = (sighting: Sighting) => {
    const { visitedPoint } = sighting;
    const previousSighting = lastSighting;
    lastSighting = sighting;
    const isAtNewPoint = previousSighting?.visitedPoint !== visitedPoint;
    if (isAtNewPoint || !visitedPoint.point.serial_num) void identify(visitedPoint);
    if (!isAtNewPoint) return;
    recordChange();
    if (previousSighting) openChange = { from: previousSighting, to: sighting, samplesAfter: 0 };
  };

  /**
   * Measures signal and ping once, and notes to which access point the phone is joined. A change to another one is
   * recorded after a few more samples.
   */
  const sample = async (stopFlag: StopFlag) => {
    const { connectStatus, delay, joined } = await readPhone(network);
    if (stopFlag.stop) return;
    const moment = Date.now();
    const wasAsleep = moment - lastSampleAt > pace.sample + ASLEEP_AFTER_MS;
    lastSampleAt = moment;
    // Nobody knows where a phone was carried while it was asleep.
    if (connectStatus === 'changed' || wasAsleep) {
      recordChange();
      lastSighting = undefined;
    }
    if (connectStatus === 'changed') return update({ connectStatus, point: undefined });

    const ping = pingValue(delay);
    const pings = ping === undefined ? state.pings : withSample(state.pings, timeOf(moment), ping);
    if (!joined) return update({ connectStatus, pings });

    const { bssid, signal: rssi, frequency, channel } = joined;
    const visitedPoint = visitedPoints.at(bssid);
    noteSighting({ visitedPoint, moment, frequency, channel });
    const signal = rssi === undefined ? state.signal : withSample(state.signal, timeOf(moment), rssi);
    update({ connectStatus, pings, signal, rssi, frequency, point: visitedPoint.point });
    if (!openChange) return;
    if (openChange.samplesAfter === SAMPLES_AFTER_CHANGE) recordChange();
    else openChange.samplesAfter += 1;
  };

  const run = async (stopFlag: StopFlag) => {
    while (!stopFlag.stop) {
      const nextSampleAt = performance.now() + pace.sample;
      await sample(stopFlag).catch((error) => console.log('nothing measured', `${error}`));
      await commonDelay(Math.max(nextSampleAt - performance.now(), 0));
    }
  };

  const start = () => {
    if (isClosed || !loop.stop) return;
    loop = { stop: false };
    update({ isPaused: false });
    run(loop);
  };

  return {
    get: () => state,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },

    start,
    /** Records a change that is still being measured. Returns whether there is any. */
    hasChanged: () => {
      recordChange();
      return state.history.length > 0;
    },
    pause: () => {
      loop.stop = true;
      recordChange();
      lastSighting = undefined;
      // The connection is read again after the pause.
      update({ isPaused: true, connectStatus: 'normal' });
    },
    close: () => {
      isClosed = true;
      loop.stop = true;
      close();
      listeners.clear();
    },

    /** Switches one of the user's comments on a change on or off. */
    setTip: (event: RoamingEvent, tipIndex: number) => {
      update({ history: withTip(state.history, event, tipIndex) });
      outbox.post('tips', () => _collectDataRoamingCommon(network, state.history));
    },

    /** Adds a scan to the latest change, or waits for the first one. Returns false if nothing was heard. */
    addScan: async (): Promise<boolean> => {
      let scanRoamingData = await scan();
      while (!state.history.length) {
        await commonDelay(pace.retry);
        scanRoamingData = await scan();
      }
      const prevMoment = state.history.at(-1)?.prevMoment;
      const scanDevList = (await scanRoamingDataFromNimbo(network, scanRoamingData)).data ?? [];
      // Other changes may have been added or edited meanwhile.
      const history = state.history.map((event) =>
        event.prevMoment === prevMoment ? { ...event, scanRoamingData, scanDevList } : event,
      );
      const scannedEvents = history.filter((event) => event.prevMoment === prevMoment);
      outbox.post(`scan ${prevMoment}`, () => _collectData(network, scannedEvents));
      if (scanRoamingData.length) update({ history });
      return scanRoamingData.length > 0;
    },

    /** Uploads what the service doesn't have yet, then the whole walk. */
    send: (choice: { selectChannel: string } | null) =>
      outbox.finish(() => _collectData(network, state.history, choice)),
  };
};

export type Walk = ReturnType<typeof createWalk>;
