import { room } from '../simulatedPhone';
import type { Measurement, MeasurementEvents } from './types';

export type * from './types';

const listeners = new Map<string, Set<(payload: never) => void>>();

const emit = <E extends keyof MeasurementEvents>(event: E, payload: MeasurementEvents[E]) => {
  for (const listener of [...(listeners.get(event) ?? [])]) listener(payload as never);
};

/** Asks the room and reports its answer as an event; an unreachable room reports nothing. */
const report = async <E extends keyof MeasurementEvents>(event: E, path: string, body?: object) => {
  try {
    emit(event, await room<MeasurementEvents[E]>(path, body));
  } catch (error) {
    console.warn('measurement', event, error);
  }
};

/** Counts the runs: what belongs to an earlier one is silent. */
let run = 0;

type Sample = { done: boolean; rate: number; url: string; errorCode?: string };

/** Asks for one sample after the other until the phase is over. */
const measure = async (phase: 'download' | 'upload' | 'local', length: number, take: (sample: Sample) => void) => {
  run += 1;
  const own = run;
  for (let second = 1; ; second += 1) {
    const sample = await room<Sample>('speed', { phase, second, length }).catch(() => ({
      done: true,
      rate: 0,
      url: '',
      errorCode: 'CONNECT_TIMEOUT',
    }));
    if (own !== run) return;
    take(sample);
    if (sample.done || sample.errorCode) return;
  }
};

export const measurement: Measurement = {
  addListener: (event, _channel, handler) => {
    const set = listeners.get(event) ?? new Set();
    listeners.set(event, set.add(handler));
    return { remove: () => void set.delete(handler) };
  },

  init: () => {},
  pingTest: (address, count, _size, interval) => void report('pingTestCallback', 'ping', { address, count, interval }),
  gateWayDelayTest: () => void report('pingGateWayTest', 'ping', { address: 'gateway', count: 4, interval: 0.2 }),
  dnsDelayTest: () => void report('pingTestCallback', 'ping', { address: 'dns', count: 1, interval: 0 }),
  startDelayTest: () => void report('speedDelayTest', 'delay'),
  interfereTest: () => void report('interfereTest', 'interference'),
  scanWifiList: (ssid) => void report('scanWifiList', 'accessPoints', { ssid }),

  testDownload: async (length = 10) => {
    const startTime = Date.now();
    run += 1;
    const own = run;
    const { serverInfo } = await room<{ serverInfo: string }>('speedServers').catch(() => ({ serverInfo: '' }));
    if (own !== run) return;
    if (!serverInfo) {
      emit('downloadProgress', { status: 'failed', startTime, errorCode: 'FETCH_SERVER_FAIL' });
      return;
    }
    emit('downloadProgress', { status: 'server', startTime, serverInfo });
    await measure('download', length, ({ done, rate, url, errorCode }) => {
      if (errorCode) emit('downloadProgress', { status: 'failed', startTime, errorCode });
      else if (done) emit('downloadProgress', { status: 'finished', startTime, downloadAvg: rate });
      else emit('downloadProgress', { status: 'testing', startTime, downloadTemp: rate, url });
    });
  },
  testupLoad: (length = 10) => {
    const startTime = Date.now();
    measure('upload', length, ({ done, rate, url, errorCode }) => {
      if (errorCode) emit('uploadProgress', { status: 'failed', startTime, errorCode });
      else if (done) emit('uploadProgress', { status: 'finished', startTime, uploadAvg: rate });
      else emit('uploadProgress', { status: 'testing', startTime, uploadTemp: rate, url });
    });
  },
  speedTestStop: () => {
    run += 1;
  },

  startLocalDownloadTest: () => {
    measure('local', 3, ({ done, rate, errorCode }) => {
      if (errorCode) emit('downloadLocalProgress', { status: 'failed', errorCode });
      else if (done) emit('downloadLocalProgress', { status: 'finished', downloadAvg: rate });
      else emit('downloadLocalProgress', { status: 'testing', downloadTemp: rate });
    });
  },
  createTmpFile: async () => 0,
  speedTestUpload: async (_address, _name, size, _sessionId) => {
    const { rate } = await room<{ rate: number }>('localUpload', { size });
    return rate * 1024;
  },
  speedTestDeleteRemoteFile: async () => {},
};
