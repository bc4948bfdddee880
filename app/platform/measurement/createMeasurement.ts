import type { AxiosRequestConfig, AxiosResponse } from 'axios';
import { files } from '#/platform/files';
import { wifi } from '#/platform/wifi';
import { channelOf } from '../wifi/channel';
import type { WifiEntry } from '../wifi/types';
import { type Transfer, transferRate } from './transferRate';
import type { InterferenceResult, Measurement, MeasurementEvents, NeighbourNetwork, PingResult } from './types';

/** What real and simulated phones do differently. */
export type PhoneFunctions = {
  /** Interval in seconds. Never fails. */
  ping(address: string, count: number, interval: number): Promise<PingResult>;
  /** Sends an HTTP request to a device on site or to the Internet, depending on its address. */
  request<T>(config: AxiosRequestConfig & { url: string }): Promise<AxiosResponse<T>>;
  dnsEvent: 'pingDnsTest' | 'pingTestCallback';
};

/**
 * The cloud's list of test servers. Each returns `size` bytes for a GET with that parameter, and accepts any POST.
 * `isp` and `publicIp` describe the phone's Internet connection.
 */
type ServerList = { server: { url: string; sponsor: string }[]; isp?: string; publicIp?: string };

const NO_LIST = 'FETCH_SERVER_FAIL';
const LIST_TIMEOUT_MS = 8000;
const DELAY_TIMEOUT_MS = 3000;
const LOCAL_TEST_SECONDS = 5;

const rounded = (rate: number) => Math.round(rate * 100) / 100;

const textOfSize = (size: number) => '0123456789abcdef'.repeat(Math.ceil(size / 16));

type Request = PhoneFunctions['request'];

/** Reads the list of test servers from the cloud. */
const readServers = async (request: Request, url: string, isIntl: boolean): Promise<ServerList> => {
  const config = { url, params: { isIntl }, timeout: LIST_TIMEOUT_MS };
  const { data } = await request<ServerList>(config).catch((error) => {
    throw new Error(NO_LIST, { cause: error });
  });
  if (!data.server?.length) throw new Error(NO_LIST);
  return data;
};

/** Returns how many milliseconds a small request takes over an open connection. */
const delayTo = async (request: Request, url: string) => {
  let leastDelay = Number.POSITIVE_INFINITY;
  for (let tries = 0; tries < 3; tries++) {
    const startedAt = Date.now();
    await request({ url, params: { size: 1 }, timeout: DELAY_TIMEOUT_MS });
    leastDelay = Math.min(leastDelay, Math.max(1, Date.now() - startedAt));
  }
  return leastDelay;
};

/** Returns the server that answers soonest. */
const nearestOf = async (request: Request, { server: servers }: ServerList) => {
  const delays = await Promise.all(
    servers.map(({ url }) => delayTo(request, url).catch(() => Number.POSITIVE_INFINITY)),
  );
  const delay = Math.min(...delays);
  if (delay === Number.POSITIVE_INFINITY) throw new Error('No test server answers');
  return { url: servers[delays.indexOf(delay)]?.url ?? '', delay };
};

const downloadFrom =
  (request: Request, url: string): Transfer =>
  async (size, signal) => {
    type Received = Blob & { close?(): void };
    const { data } = await request<Received>({ url, params: { size }, responseType: 'blob', signal });
    const receivedBytes = data.size;
    // A phone keeps the data outside of JavaScript, where it would not be freed soon.
    data.close?.();
    return receivedBytes;
  };

const uploadTo =
  (request: Request, url: string): Transfer =>
  async (size, signal) => {
    const headers = { 'Content-Type': 'application/octet-stream' };
    await request({ url, method: 'POST', headers, data: textOfSize(size), signal });
    return size;
  };

/** Keeps the listeners of all measurements. */
const createEvents = () => {
  const listeners = new Map<string, Set<(payload: never) => void>>();
  const emit = <E extends keyof MeasurementEvents>(event: E, payload: MeasurementEvents[E]) => {
    for (const listener of [...(listeners.get(event) ?? [])]) listener(payload as never);
  };
  const addListener: Measurement['addListener'] = (event, _channel, handler) => {
    const handlers = listeners.get(event) ?? new Set();
    listeners.set(event, handlers.add(handler));
    return { remove: () => void handlers.delete(handler) };
  };
  return { emit, addListener };
};

type Emit = ReturnType<typeof createEvents>['emit'];
type SpeedEvent = 'downloadProgress' | 'uploadProgress' | 'downloadLocalProgress';
type ReportProgress = (progress: object) => void;

/**
 * Returns functions that measure the phone's speed and that stop a measurement. A new one ends the previous one, which
 * then reports nothing more.
 */
const createSpeedTest = (emit: Emit) => {
  let run = new AbortController();
  /**
   * Measures the speed of a download or upload for some seconds, and reports the progress and result as events with the
   * name `event`. `prepare` returns what to transfer.
   */
  const measure = async (
    event: SpeedEvent,
    seconds: number,
    prepare: (report: ReportProgress) => Promise<{ url: string; transfer: Transfer }>,
  ) => {
    run.abort();
    run = new AbortController();
    const { signal } = run;
    const startTime = Date.now();
    const report: ReportProgress = (progress) => {
      if (!signal.aborted) emit(event, { startTime, ...progress } as never);
    };
    const direction = event === 'uploadProgress' ? 'upload' : 'download';
    try {
      const { url, transfer } = await prepare(report);
      const rate = await transferRate(transfer, seconds, signal, (currentRate) =>
        report({ status: 'testing', [`${direction}Temp`]: rounded(currentRate), url }),
      );
      report({ status: 'finished', [`${direction}Avg`]: rounded(rate) });
    } catch (error) {
      if (!signal.aborted) console.log(event, `${error}`);
      report({ status: 'failed', errorCode: (error as Error).message === NO_LIST ? NO_LIST : 'CONNECT_TIMEOUT' });
    }
  };
  return { measure, stop: () => run.abort() };
};

/** Stronger Wi-Fis disturb the others on their channel. */
const STRONG_DBM = -70;
const DISTURBING_COUNT = 3;
/** The channels that may be proposed in place of the present one. */
const CHANNELS_24G = [1, 6, 11];
const CHANNELS_5G = [36, 52, 149, 161];
const MAX_CHANNEL_24G = 14;

const neighbourOf = ({ SSID, BSSID, level, frequency }: WifiEntry): NeighbourNetwork => {
  const isFast = frequency > 5000;
  // Phones don't report the channel width. These are the access points' defaults.
  return {
    type: isFast ? '5G' : '2.4G',
    channel: channelOf(frequency),
    rssi: level,
    cw: isFast ? 2 : 0,
    ssid: SSID,
    bssid: BSSID,
  };
};

/**
 * Returns whether the phone's Wi-Fi is free of interference: fewer than three strong Wi-Fis of other access points use
 * its channel. Undefined if the phone is on no Wi-Fi or has found none. Also returns the channel with the fewest strong
 * Wi-Fis, and a list of all. `wifis`: those that the phone has found.
 */
const interferenceOf = (wifis: WifiEntry[], joinedSsid: string, channel: number): InterferenceResult => {
  // The Wi-Fis of one access point have addresses that differ only in the first and last byte.
  const accessPointOf = ({ BSSID }: WifiEntry) => BSSID.slice(3, 14);
  // The phone's own access point is in the scan, but doesn't disturb itself.
  const ownAccessPoints = new Set(wifis.filter(({ SSID }) => SSID === joinedSsid).map(accessPointOf));
  const strongNeighbours = wifis
    .filter((otherWifi) => !ownAccessPoints.has(accessPointOf(otherWifi)))
    .map(neighbourOf)
    .filter(({ rssi }) => rssi > STRONG_DBM);
  const disturbersOn = (number: number) => strongNeighbours.filter((neighbour) => neighbour.channel === number).length;

  let bestChannel = channel || 1;
  for (const otherChannel of channel > MAX_CHANNEL_24G ? CHANNELS_5G : CHANNELS_24G) {
    if (disturbersOn(otherChannel) < disturbersOn(bestChannel)) bestChannel = otherChannel;
  }
  // On a Wi-Fi, a scan without results hasn't worked.
  const isMeasured = !!channel && wifis.length > 0;
  return {
    isInterfereOk: isMeasured ? disturbersOn(channel) < DISTURBING_COUNT : undefined,
    channel,
    bestChannel,
    scanResult: JSON.stringify(wifis.map(neighbourOf)),
  };
};

const scan = async (): Promise<WifiEntry[]> => JSON.parse(await wifi.reScanAndLoadWifiList());

const readGateway = async () => {
  const address = await wifi.getGateWay().catch(() => '');
  return address === '0.0.0.0' ? '' : address;
};

/** Where an access point takes the file with which its speed is measured. */
const testFileAddress = (address: string, sessionId: string) =>
  `${address}/cgi-bin/luci/api/upload/wifiTest?auth=${encodeURIComponent(sessionId)}`;

/**
 * Returns the functions that measure the phone's connection: delay, speed, and interference by other Wi-Fis. Most
 * report their results as events. `ping`, `request`: how the phone or browser does this. `dnsEvent`: the event that
 * reports the delay of the name server.
 */
export const createMeasurement = ({ ping, request, dnsEvent }: PhoneFunctions): Measurement => {
  const { emit, addListener } = createEvents();
  const { measure, stop } = createSpeedTest(emit);
  let listAddress = '';
  let isIntl = false;

  const testDelay = async () => {
    try {
      const list = await readServers(request, listAddress, isIntl);
      const { delay } = await nearestOf(request, list);
      emit('speedDelayTest', { speedDelay: delay, isp: list.isp ?? '', publicIp: list.publicIp ?? '' });
    } catch (error) {
      console.log('speedDelayTest', `${error}`);
      emit('speedDelayTest', { speedDelay: -1, isp: '', publicIp: '' });
    }
  };
  const testInterference = async () => {
    try {
      const [wifis, ssid, channel] = await Promise.all([scan(), wifi.getSSID(), wifi.getChannel()]);
      emit('interfereTest', interferenceOf(wifis, ssid, channel));
    } catch (error) {
      console.log('interfereTest', `${error}`);
      emit('interfereTest', { isInterfereOk: undefined, channel: 0, bestChannel: 0, scanResult: '' });
    }
  };

  return {
    addListener,
    init: (serverList = '', isInternational = false) => {
      listAddress = serverList;
      isIntl = isInternational;
    },
    pingTest: async (address, count, _size, interval) => emit('pingTestCallback', await ping(address, count, interval)),
    gateWayDelayTest: async () => emit('pingGateWayTest', await ping(await readGateway(), 4, 0.2)),
    // Phones don't report their DNS server. In these networks it is the gateway.
    dnsDelayTest: async () => emit(dnsEvent, await ping(await readGateway(), 1, 0)),
    startDelayTest: testDelay,
    testDownload: (length = 10) =>
      measure('downloadProgress', length, async (report) => {
        const list = await readServers(request, listAddress, isIntl);
        report({ status: 'server', serverInfo: JSON.stringify(list) });
        const { url } = await nearestOf(request, list);
        return { url, transfer: downloadFrom(request, url) };
      }),
    testupLoad: (length = 10) =>
      measure('uploadProgress', length, async () => {
        const { url } = await nearestOf(request, await readServers(request, listAddress, isIntl));
        return { url, transfer: uploadTo(request, url) };
      }),
    speedTestStop: stop,
    interfereTest: testInterference,
    scanWifiList: async (ssid) => {
      const wifis = await scan().catch(() => []);
      emit('scanWifiList', { scanResult: JSON.stringify(wifis.filter(({ SSID }) => SSID === ssid)) });
    },

    startLocalDownloadTest: (url) =>
      measure('downloadLocalProgress', LOCAL_TEST_SECONDS, async () => ({ url, transfer: downloadFrom(request, url) })),
    createTmpFile: async (name, size) => {
      await files.writeText(files.cacheFolder + name, textOfSize(size));
      return 0;
    },
    speedTestUpload: async (address, name, size, sessionId) => {
      const form = new FormData();
      form.append('file', await files.uploadSource(files.cacheFolder + name, name));
      const startedAt = Date.now();
      await request({ url: testFileAddress(address, sessionId), method: 'POST', data: form });
      // Kbps, but with 1024 of them to 1 Mbps.
      return (size * 8 * 1.024) / Math.max(1, Date.now() - startedAt);
    },
    speedTestDeleteRemoteFile: async (address, sessionId) => {
      await request({ url: testFileAddress(address, sessionId), method: 'DELETE' });
    },
  };
};
