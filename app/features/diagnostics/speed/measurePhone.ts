import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { DownloadProgress, UploadProgress } from '#/platform/measurement';
import {
  initSpeedTest,
  ping,
  speedTestAddListener,
  startDelayTest,
  startDownloadTest,
  startUploadTest,
  stopSpeedTest,
} from '#/services/device/measurement';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { answerOf } from './answerOf';

/** How fast the Internet is on the phone. Rates are Mbps. Values that were not measured are absent. */
export type PhoneTest = {
  /** Empty on mobile data. */
  ssidName: string;
  download: number;
  upload: number;
  /** Rates during the download. The first is 0. */
  speedData: number[];
  speedUpload: number[];
  /** Milliseconds. */
  delay?: number;
  operator?: string;
  outIp?: string;
  /** The test servers, which devices use for their own measurements, too. */
  speedTestUrl?: string;
  speedTestUrl1?: string;
  /** The network's main device answers at its management address. */
  isOvraDevice: boolean;
};

export type PhoneProgress = {
  way?: 'download' | 'upload';
  speed?: number;
  /** The speed at which the ring is full. */
  scale?: number;
  serverName?: string;
  ispName?: string;
};

type Server = { url: string; sponsor: string };
type Progress = DownloadProgress | UploadProgress;

const MANAGEMENT_ADDRESS = '10.44.77.253';
const SECONDS_PER_WAY = 5;
const WIFI_CHECK_INTERVAL_MS = 800;
const MAX_SILENCE_MS = 15000;
const MAX_SAMPLES = 20;

const operators = { telecom: 'chinaTelecom', unicom: 'chinaUnicom', mobile: 'chinaMobile' };

const operatorName = (isp = '') => {
  const operator = Object.entries(operators).find(([word]) => isp.toLowerCase().includes(word));
  // In other countries, companies have these words in their names, too.
  return operator && /china/i.test(isp) ? I18n.t(`speedTest.${operator[1]}`) : isp;
};

const errorOf = (key: string, params?: object) => new Error(I18n.t(`speedTest.${key}`, params));

export const leftWifi = (ssid: string) => errorOf('sureWifiConn', { ssid });
export const isOnWifi = async (ssidName: string) => (await checkWifiConnect([{ ssidName }], ssidName)).success;

const failures = {
  download: (code: string) =>
    code === 'CONNECT_TIMEOUT'
      ? new Error(sentences(I18n.t('speedTest.connTestServTimeout'), I18n.t('speedTest.pleaseRetest')))
      : errorOf('phoneToNetAbnormal'),
  upload: () => errorOf('uploadSpeedTestFail'),
};

const rateIn = (progress: Progress): number | undefined => {
  if (progress.status === 'testing') return 'downloadTemp' in progress ? progress.downloadTemp : progress.uploadTemp;
  if (progress.status === 'finished') return 'downloadAvg' in progress ? progress.downloadAvg : progress.uploadAvg;
  return undefined;
};

type WayResult = { average: number; samples: number[]; servers: Server[] };

/**
 * Measures the download or the upload of the phone, for some seconds. `onProgress` gets each rate. Throws if nothing
 * arrives, or if the phone leaves the Wi-Fi `ssidName`. If that is empty, the Wi-Fi isn't checked.
 */
export const measureWay = (
  way: 'download' | 'upload',
  ssidName: string,
  signal: AbortSignal,
  onProgress: (progress: PhoneProgress) => void,
  seconds = SECONDS_PER_WAY,
): Promise<WayResult> =>
  new Promise((resolve, reject) => {
    const samples = [0];
    let servers: Server[] = [];
    let startTime: number | undefined;
    let scale: number | undefined;
    let isOver = false;
    const stopListening = () => {
      isOver = true;
      clearTimeout(silenceTimer);
      clearInterval(wifiCheck);
      listener.remove();
      signal.removeEventListener('abort', stop);
    };
    const fail = (error: Error) => {
      if (isOver) return;
      stopListening();
      stopSpeedTest();
      reject(error);
    };
    const stop = () => fail(new Error('stopped'));
    const startSilenceTimer = () => setTimeout(() => fail(failures[way]('')), MAX_SILENCE_MS);

    /**
     * Handles a report of the running measurement: passes the provider and each rate on to `onProgress`, and ends the
     * measurement with its result or an error.
     */
    const handleReport = (progress: Progress) => {
      if (progress.status === 'server') {
        const info = JSON.parse(progress.serverInfo) as { server?: Server[]; isp?: string };
        servers = info.server ?? [];
        startTime = progress.startTime;
        onProgress({ way, ispName: operatorName(info.isp) });
        return;
      }
      // Ignore what an earlier test still reports.
      if (startTime !== undefined && progress.startTime !== startTime) return;
      clearTimeout(silenceTimer);
      silenceTimer = startSilenceTimer();
      if (progress.status === 'failed') return fail(failures[way](progress.errorCode));
      const rate = rateIn(progress) ?? 0;
      if (progress.status === 'finished') {
        if (!(rate > 0)) return fail(failures[way](''));
        stopListening();
        resolve({ average: rate, samples, servers });
        return;
      }
      if (!(rate > 0)) return;
      if (samples.length < MAX_SAMPLES) samples.push(rate);
      // The first second only gets the connections up to speed.
      if (!scale || samples.length === 4) scale = Math.ceil(rate * 1.5);
      const serverName = servers.find(({ url }) => progress.url.startsWith(url))?.sponsor;
      onProgress({ way, speed: rate, scale, ...(serverName && { serverName }) });
    };

    let silenceTimer = startSilenceTimer();
    const wifiCheck = setInterval(async () => {
      if (ssidName && !(await isOnWifi(ssidName))) fail(leftWifi(ssidName));
    }, WIFI_CHECK_INTERVAL_MS);
    const listener =
      way === 'download'
        ? speedTestAddListener('downloadProgress', 'speed', handleReport)
        : speedTestAddListener('uploadProgress', 'speed', handleReport);
    signal.addEventListener('abort', stop);
    if (signal.aborted) return stop();
    (way === 'download' ? startDownloadTest : startUploadTest)(seconds);
  });

/**
 * Measures how fast the Internet is on the phone: its delay, download and upload. `onProgress` gets each rate. Throws
 * with a text for the user, also if the phone leaves the Wi-Fi `ssidName`.
 */
export const measurePhone = async (
  ssidName: string,
  signal: AbortSignal,
  onProgress: (progress: PhoneProgress) => void,
): Promise<PhoneTest> => {
  initSpeedTest();
  // At this address, only a network's main device answers.
  const mainDevicePing = ssidName ? ping(MANAGEMENT_ADDRESS, 3) : undefined;
  // The delay is measured first, because a download would make it longer.
  const delay = await answerOf('speedDelayTest', 'speed', startDelayTest);
  const downloadResult = await measureWay('download', ssidName, signal, onProgress);
  onProgress({ way: 'upload', speed: undefined, scale: undefined });
  const uploadResult = await measureWay('upload', ssidName, signal, onProgress);
  const mainDeviceAnswer = await mainDevicePing;
  return {
    ssidName,
    download: downloadResult.average,
    upload: uploadResult.average,
    speedData: downloadResult.samples,
    speedUpload: uploadResult.samples,
    ...(delay && delay.speedDelay > 0 && { delay: delay.speedDelay }),
    operator: operatorName(delay?.isp) || undefined,
    outIp: delay?.publicIp || undefined,
    speedTestUrl: downloadResult.servers[0]?.url,
    speedTestUrl1: downloadResult.servers[1]?.url,
    isOvraDevice: !!mainDeviceAnswer && mainDeviceAnswer.lossRate < 100,
  };
};
