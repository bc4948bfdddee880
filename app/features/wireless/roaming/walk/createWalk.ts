import { formatDateTime } from '#/core/helpers/format';
import { getUUID } from '#/core/helpers/ids';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { vibrate } from '#/platform/phone';
import { type WifiEntry, wifi } from '#/platform/wifi';
import { ping, scanWifiList, speedTestAddListener } from '#/services/device/measurement';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { findPoint, getDevInfoNetRoaming, scanRoamingDataFromNimbo, setFrequency } from './accessPoints';
import type { BssidMapEntry, JoinedPoint, RoamingEvent, RoamRadioInfo } from './RoamingEvent';
import { noPoints, pingValue, ROAM_PING_CAP_MS, type Series, windowAround, withPoint, withTip } from './series';
import { _collectData, _collectDataRoamingCommon, DATA_INTERVAL } from './upload';

export type WalkState = {
  /** "dropped": on no Wi-Fi; "changed": on one of another network. */
  connectStatus: 'normal' | 'dropped' | 'changed';
  isPaused: boolean;
  /** dBm and MHz now. */
  rssi?: number;
  frequency?: number;
  /** The access point that the phone is on, as soon as it is known. */
  point?: JoinedPoint;
  signal: Series;
  pings: Series;
  /** Oldest first. */
  history: RoamingEvent[];
};

type Place = { bssid: string; point: JoinedPoint; radios?: RoamRadioInfo };
type Seen = { place: Place; moment: number; frequency: number; channel: number };
type Change = { from: Seen; to: Seen; samples: number };

const NO_SIGNAL = -127;
const NO_BSSID = '00:00:00:00:00:00';
/** In milliseconds: from one sample to the next, and before what failed is tried again. */
const PACE = { sample: DATA_INTERVAL * 1000, retry: 3000 };
/** So many samples after a change show how it went. */
const AFTER = 4;

const timeOf = (moment: number) => formatDateTime(moment, 'hh:mm:ss');

const parseScan = (text?: string): WifiEntry[] => {
  try {
    const list = JSON.parse(text ?? '[]');
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
};

const pingGateway = async () => {
  const address = await wifi.getGateWay().catch(() => '');
  const lost = commonDelay(ROAM_PING_CAP_MS);
  return (await Promise.race([ping(address, 1), lost]))?.delay ?? -1;
};

const radioOf = ({ place: { radios }, frequency }: Seen) => {
  const band = setFrequency(frequency) === '5G' ? '5' : '24';
  return {
    power: radios?.[`txpower${band}Value`] ?? '',
    coverage: radios?.[`coverage${band}Value`] ?? '',
    threshold: radios?.[`devRespRssi${band}Value`] ?? '',
  };
};

/** Follows a phone through a building, from one access point to the next. */
export const createWalk = (network: NetworkRecord, pace = PACE) => {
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

  const places = new Map<string, Place>();
  let known: Promise<BssidMapEntry[]> = Promise.resolve([]);
  let seen: Seen | undefined;
  let change: Change | undefined;
  let loop: StopFlag = { stop: true };
  const uploads = new Map<RoamingEvent['prevMoment'], Promise<boolean>>();

  const identify = async (place: Place, isNew: boolean) => {
    const point = await findPoint(network, place.bssid, await known);
    if (!point) return;
    place.point = point;
    if (seen?.place === place) set({ point });
    const radios = await getDevInfoNetRoaming(network, isNew, [{ sn: point.serial_num, bssid: place.bssid }]);
    // The phone may have gone on to the next one meanwhile.
    if (!radios.directAP || radios.directAP.serial_num !== point.serial_num) return;
    place.point = { ...point, ...radios.directAP };
    place.radios = radios;
  };

  const placeOf = (bssid: string): Place => {
    const old = places.get(bssid);
    if (old) return old;
    const place: Place = { bssid, point: { serial_num: '', product_class: '', sys_mac: '' } };
    places.set(bssid, place);
    identify(place, places.size > 1).catch((error) => console.log('access point not identified', `${error}`));
    return place;
  };

  const upload = async (event: RoamingEvent) => {
    for (let tries = 0; tries < 3; tries++) {
      if ((await _collectData(network, [event])).code === 0) return true;
      await commonDelay(pace.retry);
    }
    return false;
  };

  const record = () => {
    if (!change) return;
    const { from, to } = change;
    change = undefined;
    const around = windowAround(state.signal, state.pings, timeOf(to.moment));
    if (!around) return;
    const [before, after] = [radioOf(from), radioOf(to)];
    const event: RoamingEvent = {
      type: 'roaming',
      measureId: getUUID(),
      prevMoment: from.moment,
      nextMoment: to.moment,
      prevBssid: from.place.bssid,
      nextBssid: to.place.bssid,
      prevChannel: from.channel,
      nextChannel: to.channel,
      prevFrequency: from.frequency,
      nextFrequency: to.frequency,
      preDirectAP: from.place.point,
      directAP: to.place.point,
      preDevPwr: before.power,
      preDevCoverage: before.coverage,
      preDevRespRssi: before.threshold,
      nextDevPwr: after.power,
      nextDevCoverage: after.coverage,
      nextDevRespRssi: after.threshold,
      ...around,
      roamingTips: ['netRoaming.accurate', 'netRoaming.sticky'].map((key) => ({
        value: I18n.t(key),
        isChecked: false,
      })),
    };
    set({ history: [...state.history, event] });
    vibrate();
    uploads.set(event.prevMoment, upload(event));
  };

  const sample = async (own: StopFlag) => {
    const [{ code, success }, bssid, signal, frequency, channel, delay] = await Promise.all([
      checkWifiConnect(network.ssidList, network.mainSsid),
      wifi.getBSSID().catch(() => NO_BSSID),
      wifi.getCurrentSignalStrength().catch(() => NO_SIGNAL),
      wifi.getFrequency().catch(() => 0),
      wifi.getChannel().catch(() => 0),
      pingGateway(),
    ]);
    if (own.stop) return;
    const moment = Date.now();
    const connectStatus = success ? 'normal' : code === -1 ? 'dropped' : 'changed';
    if (connectStatus === 'changed') {
      record();
      seen = undefined;
      return set({ connectStatus, point: undefined });
    }
    const value = pingValue(delay);
    const pings = value === undefined ? state.pings : withPoint(state.pings, timeOf(moment), value);
    if (!success || signal === NO_SIGNAL || !bssid || bssid === NO_BSSID) return set({ connectStatus, pings });

    const before = seen;
    seen = { place: placeOf(bssid), moment, frequency, channel };
    if (before && before.place !== seen.place) {
      record();
      change = { from: before, to: seen, samples: 0 };
    }
    set({
      connectStatus,
      pings,
      signal: withPoint(state.signal, timeOf(moment), signal),
      rssi: signal,
      frequency,
      point: seen.place.point,
    });
    if (change && change.samples++ === AFTER) record();
  };

  const run = async (own: StopFlag) => {
    while (!own.stop) {
      const next = Date.now() + pace.sample;
      await sample(own).catch((error) => console.log('nothing measured', `${error}`));
      await commonDelay(Math.max(next - Date.now(), 0));
    }
  };

  const scans = new Set<{ remove(): void }>();

  /** What serves the network's Wi-Fi around here. Never ends for a walk that has closed. */
  const scan = () =>
    new Promise<WifiEntry[]>((resolve) => {
      const handler = speedTestAddListener('scanWifiList', 'pingtest', ({ scanResult }) => {
        handler.remove();
        scans.delete(handler);
        resolve(parseScan(scanResult));
      });
      scans.add(handler);
      scanWifiList(network.mainSsid ?? '');
    });

  const start = () => {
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

    begin: () => {
      known = scan().then(async (entries) => (await scanRoamingDataFromNimbo(network, entries)).data ?? []);
      start();
    },
    goOn: start,
    pause: () => {
      loop.stop = true;
      record();
      seen = undefined;
      set({ isPaused: true });
    },
    close: () => {
      loop.stop = true;
      for (const handler of scans) handler.remove();
      listeners.clear();
    },

    setTip: (event: RoamingEvent, tapped: number) => {
      set({ history: withTip(state.history, event, tapped) });
      _collectDataRoamingCommon(network, state.history);
    },

    /** Adds what is heard around here to the latest change, and waits for the first one. False: nothing was heard. */
    addScan: async (): Promise<boolean> => {
      let scanRoamingData = await scan();
      while (!state.history.length) {
        await commonDelay(pace.retry);
        scanRoamingData = await scan();
      }
      const prevMoment = state.history.at(-1)?.prevMoment;
      const scanDevList = (await scanRoamingDataFromNimbo(network, scanRoamingData)).data ?? [];
      // Others may have been recorded or judged meanwhile.
      const history = state.history.map((event) =>
        event.prevMoment === prevMoment ? { ...event, scanRoamingData, scanDevList } : event,
      );
      _collectData(
        network,
        history.filter((event) => event.prevMoment === prevMoment),
      );
      if (scanRoamingData.length) set({ history });
      return scanRoamingData.length > 0;
    },

    /** Sends the whole walk, and before it the figures of those changes that the service doesn't have yet. */
    send: async (choice: { selectChannel: string } | null) => {
      const { history } = state;
      const isSent = await Promise.all(history.map(({ prevMoment }) => uploads.get(prevMoment)));
      const unsent = history.filter((_, at) => !isSent[at]);
      const figures = unsent.map((event) => ({ ...event, scanRoamingData: undefined, roamingTips: [] }));
      if (figures.length) await _collectData(network, figures);
      return _collectData(network, history, choice);
    },
  };
};

export type Walk = ReturnType<typeof createWalk>;
