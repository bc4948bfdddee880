import type { Series } from '#/components/chart/LiveChart';
import { formatDateTime } from '#/core/helpers/format';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { vibrate } from '#/platform/phone';
import { scanRoamingDataFromNimbo } from './accessPoints';
import { createOutbox } from './outbox';
import { createPlaces, type VisitedPoint } from './places';
import type { RoamApRecord, RoamingEvent } from './RoamingEvent';
import { readPhone } from './readPhone';
import { createScanner } from './scanner';
import { noPoints, pingValue, windowAround, withPoint, withTip } from './series';
import { type Seen, toEvent, withPlace } from './toEvent';
import { _collectData, _collectDataRoamingCommon, DATA_INTERVAL_SECONDS } from './upload';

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

type Change = { from: Seen; to: Seen; samples: number };

const PACE_MS = {
  sample: DATA_INTERVAL_SECONDS * 1000,
  retry: 3000,
  /** Before the cloud is asked again for an access point that it didn't know. */
  unknown: 10000,
};
const ASLEEP_AFTER_MS = 5000;
const SAMPLES_AFTER_CHANGE = 4;

const timeOf = (moment: number) => formatDateTime(moment, 'hh:mm:ss');

/** Follows a phone through a building, from one access point to the next. */
export const createWalk = (network: NetworkRecord, pace = PACE_MS) => {
  let state: WalkState = {
    connectStatus: 'normal',
    isPaused: true,
    signal: noPoints,
    pings: noPoints,
    history: [],
  };
  const listeners = new Set<() => void>();
  const set = (change: Partial<WalkState>) => {
    state = { ...state, ...change };
    for (const listener of listeners) listener();
  };

  const { scan, close } = createScanner(network.mainSsid);
  const places = createPlaces(network, scan, pace.unknown);
  let seen: Seen | undefined;
  let change: Change | undefined;
  let sampled = 0;
  let loop: StopFlag = { stop: true };
  let isClosed = false;
  const outbox = createOutbox(pace.retry);

  /** Uploads the figures of a change, without the user's comment and scan. */
  const sendFigures = (changed: RoamingEvent['prevMoment']) => {
    const events = state.history.filter(({ prevMoment }) => prevMoment === changed);
    return _collectData(
      network,
      events.map((event) => ({ ...event, scanRoamingData: undefined, roamingTips: [] })),
    );
  };

  const look = async (visitedPoint: VisitedPoint) => {
    const isKnown = !!visitedPoint.point.serial_num;
    await places.look(visitedPoint);
    if (!isKnown && visitedPoint.point.serial_num) set({ history: withPlace(state.history, visitedPoint) });
  };

  const record = () => {
    if (!change) return;
    const { from, to } = change;
    change = undefined;
    const around = windowAround(state.signal, state.pings, timeOf(to.moment), state.history.at(-1));
    if (!around) return;
    const event = toEvent(from, to, around);
    set({ history: [...state.history, event] });
    vibrate();
    outbox.post(`figures ${event.prevMoment}`, () => sendFigures(event.prevMoment));
  };

  const sample = async (stopFlag: StopFlag) => {
    const { connectStatus, delay, joined } = await readPhone(network);
    if (stopFlag.stop) return;
    const moment = Date.now();
    const wasAsleep = moment - sampled > pace.sample + ASLEEP_AFTER_MS;
    sampled = moment;
    // Nobody knows where a phone was carried while it was asleep.
    if (connectStatus === 'changed' || wasAsleep) {
      record();
      seen = undefined;
    }
    if (connectStatus === 'changed') return set({ connectStatus, point: undefined });
    const value = pingValue(delay);
    const pings = value === undefined ? state.pings : withPoint(state.pings, timeOf(moment), value);
    if (!joined) return set({ connectStatus, pings });

    const { bssid, signal: rssi, ...radio } = joined;
    const before = seen;
    const visitedPoint = places.at(bssid);
    seen = { place: visitedPoint, moment, ...radio };
    if (before?.place !== visitedPoint || !visitedPoint.point.serial_num) look(visitedPoint);
    if (before?.place !== visitedPoint) {
      record();
      if (before) change = { from: before, to: seen, samples: 0 };
    }
    const signal = rssi === undefined ? state.signal : withPoint(state.signal, timeOf(moment), rssi);
    set({ connectStatus, pings, signal, rssi, frequency: radio.frequency, point: visitedPoint.point });
    if (change && change.samples++ === SAMPLES_AFTER_CHANGE) record();
  };

  const run = async (stopFlag: StopFlag) => {
    while (!stopFlag.stop) {
      const next = Date.now() + pace.sample;
      await sample(stopFlag).catch((error) => console.log('nothing measured', `${error}`));
      await commonDelay(Math.max(next - Date.now(), 0));
    }
  };

  const start = () => {
    if (isClosed || !loop.stop) return;
    loop = { stop: false };
    set({ isPaused: false });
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
      record();
      return state.history.length > 0;
    },
    pause: () => {
      loop.stop = true;
      record();
      seen = undefined;
      // The connection is read again after the pause.
      set({ isPaused: true, connectStatus: 'normal' });
    },
    close: () => {
      isClosed = true;
      loop.stop = true;
      close();
      listeners.clear();
    },

    setTip: (event: RoamingEvent, tapped: number) => {
      set({ history: withTip(state.history, event, tapped) });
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
      const scanned = history.filter((event) => event.prevMoment === prevMoment);
      outbox.post(`scan ${prevMoment}`, () => _collectData(network, scanned));
      if (scanRoamingData.length) set({ history });
      return scanRoamingData.length > 0;
    },

    /** Uploads what the service doesn't have yet, then the whole walk. */
    send: (choice: { selectChannel: string } | null) =>
      outbox.finish(() => _collectData(network, state.history, choice)),
  };
};

export type Walk = ReturnType<typeof createWalk>;
