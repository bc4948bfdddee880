import type { AxiosRequestConfig, AxiosResponse } from 'axios';
import { files } from '#/platform/files';
import { wifi } from '#/platform/wifi';
import { channelOf } from '../wifi/channel';
import type { WifiEntry } from '../wifi/types';
import { type Transfer, transferRate } from './transferRate';
import type { Measurement, MeasurementEvents, NeighbourNetwork, PingResult } from './types';

/** What real and simulated phones do differently. */
export type Means = {
  /** Interval in seconds. Never fails. */
  ping(address: string, count: number, interval: number): Promise<PingResult>;
  /** Sends an HTTP request to a device on site or to the Internet, depending on its address. */
  request<T>(config: AxiosRequestConfig & { url: string }): Promise<AxiosResponse<T>>;
  dnsEvent: 'pingDnsTest' | 'pingTestCallback';
};

/**
 * The cloud's list of test servers. Each returns `size` bytes for a GET with that parameter, and accepts any POST. `isp` and
 * `publicIp` describe the phone's Internet connection.
 */
type ServerList = { server: { url: string; sponsor: string }[]; isp?: string; publicIp?: string };

const NO_LIST = 'FETCH_SERVER_FAIL';
const LIST_TIMEOUT_MS = 8000;
const DELAY_TIMEOUT_MS = 3000;
const LOCAL_TEST_SECONDS = 5;

const rounded = (rate: number) => Math.round(rate * 100) / 100;

const text = (size: number) => '0123456789abcdef'.repeat(Math.ceil(size / 16));

/** Stronger Wi-Fis disturb the others on their channel. */
const STRONG_DBM = -70;
const DISTURBING_COUNT = 3;

const neighbour = ({ SSID, BSSID, level, frequency }: WifiEntry): NeighbourNetwork => {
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

export const createMeasurement = ({ ping, request, dnsEvent }: Means): Measurement => {
  const listeners = new Map<string, Set<(payload: never) => void>>();
  const emit = <E extends keyof MeasurementEvents>(event: E, payload: MeasurementEvents[E]) => {
    for (const listener of [...(listeners.get(event) ?? [])]) listener(payload as never);
  };

  let serverList = '';
  let isIntl = false;
  const findServers = async () => {
    const params = { isIntl };
    const { data } = await request<ServerList>({ url: serverList, params, timeout: LIST_TIMEOUT_MS }).catch((error) => {
      throw new Error(NO_LIST, { cause: error });
    });
    if (!data.server?.length) throw new Error(NO_LIST);
    return data;
  };

  /** Returns how many milliseconds a small request takes over an open connection. */
  const delayTo = async (url: string) => {
    let delay = Number.POSITIVE_INFINITY;
    for (let i = 0; i < 3; i++) {
      const start = Date.now();
      await request({ url, params: { size: 1 }, timeout: DELAY_TIMEOUT_MS });
      delay = Math.min(delay, Math.max(1, Date.now() - start));
    }
    return delay;
  };

  const nearest = async ({ server }: ServerList) => {
    const delays = await Promise.all(server.map(({ url }) => delayTo(url).catch(() => Number.POSITIVE_INFINITY)));
    const delay = Math.min(...delays);
    if (delay === Number.POSITIVE_INFINITY) throw new Error('No test server answers');
    return { url: server[delays.indexOf(delay)]?.url ?? '', delay };
  };

  const receive =
    (url: string): Transfer =>
    async (size, signal) => {
      type Received = Blob & { close?(): void };
      const { data } = await request<Received>({ url, params: { size }, responseType: 'blob', signal });
      const received = data.size;
      // A phone keeps the data outside of JavaScript, where it would not be freed soon.
      data.close?.();
      return received;
    };

  const send =
    (url: string): Transfer =>
    async (size, signal) => {
      const headers = { 'Content-Type': 'application/octet-stream' };
      await request({ url, method: 'POST', headers, data: text(size), signal });
      return size;
    };

  let run = new AbortController();

  /** Runs a speed test. Ends the previous one, which then reports nothing more. */
  const measure = async (
    event: 'downloadProgress' | 'uploadProgress' | 'downloadLocalProgress',
    seconds: number,
    prepare: (tell: (progress: object) => void) => Promise<{ url: string; transfer: Transfer }>,
  ) => {
    run.abort();
    run = new AbortController();
    const { signal } = run;
    const startTime = Date.now();
    const tell = (progress: object) => {
      if (!signal.aborted) emit(event, { startTime, ...progress } as never);
    };
    const direction = event === 'uploadProgress' ? 'upload' : 'download';
    try {
      const { url, transfer } = await prepare(tell);
      const rate = await transferRate(transfer, seconds, signal, (sample) =>
        tell({ status: 'testing', [`${direction}Temp`]: rounded(sample), url }),
      );
      tell({ status: 'finished', [`${direction}Avg`]: rounded(rate) });
    } catch (error) {
      if (!signal.aborted) console.log(event, `${error}`);
      tell({ status: 'failed', errorCode: (error as Error).message === NO_LIST ? NO_LIST : 'CONNECT_TIMEOUT' });
    }
  };

  const testDelay = async () => {
    try {
      const list = await findServers();
      const { delay } = await nearest(list);
      emit('speedDelayTest', { speedDelay: delay, isp: list.isp ?? '', publicIp: list.publicIp ?? '' });
    } catch (error) {
      console.log('speedDelayTest', `${error}`);
      emit('speedDelayTest', { speedDelay: -1, isp: '', publicIp: '' });
    }
  };

  const scan = async (): Promise<WifiEntry[]> => JSON.parse(await wifi.reScanAndLoadWifiList());

  const testInterference = async () => {
    try {
      const [foundWifis, ssid, channel] = await Promise.all([scan(), wifi.getSSID(), wifi.getChannel()]);
      // The Wi-Fis of one access point have addresses that differ only in the first and last byte.
      const sender = ({ BSSID }: WifiEntry) => BSSID.slice(3, 14);
      // The phone's own access point is in the scan, but doesn't disturb itself.
      const ownBssids = new Set(foundWifis.filter(({ SSID }) => SSID === ssid).map(sender));
      const others = foundWifis.filter((otherWifi) => !ownBssids.has(sender(otherWifi))).map(neighbour);
      const strong = (index: number) => others.filter((one) => one.channel === index && one.rssi > STRONG_DBM).length;
      const choice = channel > 14 ? [36, 52, 149, 161] : [1, 6, 11];
      const bestChannel = choice.reduce((best, one) => (strong(one) < strong(best) ? one : best), channel || 1);
      const scanResult = JSON.stringify(foundWifis.map(neighbour));
      // On a Wi-Fi, a scan without results hasn't worked.
      const isInterfereOk = channel && foundWifis.length ? strong(channel) < DISTURBING_COUNT : undefined;
      emit('interfereTest', { isInterfereOk, channel, bestChannel, scanResult });
    } catch (error) {
      console.log('interfereTest', `${error}`);
      emit('interfereTest', { isInterfereOk: undefined, channel: 0, bestChannel: 0, scanResult: '' });
    }
  };

  const findAccessPoints = async (ssid: string) => {
    const found = await scan().catch(() => []);
    emit('scanWifiList', { scanResult: JSON.stringify(found.filter(({ SSID }) => SSID === ssid)) });
  };

  const gateway = async () => {
    const address = await wifi.getGateWay().catch(() => '');
    return address === '0.0.0.0' ? '' : address;
  };

  const uploadTo = (address: string, sessionId: string) =>
    `${address}/cgi-bin/luci/api/upload/wifiTest?auth=${encodeURIComponent(sessionId)}`;

  return {
    addListener: (event, _channel, handler) => {
      const set = listeners.get(event) ?? new Set();
      listeners.set(event, set.add(handler));
      return { remove: () => void set.delete(handler) };
    },

    init: (list = '', intl = false) => {
      serverList = list;
      isIntl = intl;
    },
    pingTest: async (address, count, _size, interval) => emit('pingTestCallback', await ping(address, count, interval)),
    gateWayDelayTest: async () => emit('pingGateWayTest', await ping(await gateway(), 4, 0.2)),
    // Phones don't report their DNS server. In these networks it is the gateway.
    dnsDelayTest: async () => emit(dnsEvent, await ping(await gateway(), 1, 0)),
    startDelayTest: testDelay,
    testDownload: (length = 10) =>
      measure('downloadProgress', length, async (tell) => {
        const list = await findServers();
        tell({ status: 'server', serverInfo: JSON.stringify(list) });
        const { url } = await nearest(list);
        return { url, transfer: receive(url) };
      }),
    testupLoad: (length = 10) =>
      measure('uploadProgress', length, async () => {
        const { url } = await nearest(await findServers());
        return { url, transfer: send(url) };
      }),
    speedTestStop: () => run.abort(),
    interfereTest: testInterference,
    scanWifiList: findAccessPoints,

    startLocalDownloadTest: (url) =>
      measure('downloadLocalProgress', LOCAL_TEST_SECONDS, async () => ({ url, transfer: receive(url) })),
    createTmpFile: async (name, size) => {
      await files.writeText(files.cacheFolder + name, text(size));
      return 0;
    },
    speedTestUpload: async (address, name, size, sessionId) => {
      const form = new FormData();
      form.append('file', await files.uploadSource(files.cacheFolder + name, name));
      const start = Date.now();
      await request({ url: uploadTo(address, sessionId), method: 'POST', data: form });
      return (size * 8 * 1.024) / Math.max(1, Date.now() - start);
    },
    speedTestDeleteRemoteFile: async (address, sessionId) => {
      await request({ url: uploadTo(address, sessionId), method: 'DELETE' });
    },
  };
};
