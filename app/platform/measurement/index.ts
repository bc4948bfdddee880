import { nativeModule, onNative, tellNative } from '../nativeModule';
import type { Measurement } from './types';

export type * from './types';

type SpeedModule = Omit<Measurement, 'addListener' | 'init' | 'pingTest' | 'scanWifiList'> & {
  init(serverList: string, isIntl: boolean): void;
};
type PingModule = Pick<Measurement, 'pingTest' | 'scanWifiList'>;

const names = { speed: 'SpeedTest', pingtest: 'PingTest' };
const speed = () => nativeModule<SpeedModule>(names.speed);
const pinger = () => nativeModule<PingModule>(names.pingtest);

export const measurement: Measurement = {
  addListener: (event, channel, handler) => onNative(names[channel], event, handler),
  init: (serverList = '', isIntl = false) =>
    tellNative<SpeedModule>(names.speed, (module) => module.init(serverList, isIntl)),
  pingTest: (address, count, size, interval) => pinger().pingTest(address, count, size, interval),
  gateWayDelayTest: () => speed().gateWayDelayTest(),
  dnsDelayTest: () => speed().dnsDelayTest(),
  startDelayTest: () => speed().startDelayTest(),
  testDownload: (length = 10) => speed().testDownload(length),
  testupLoad: (length = 10) => speed().testupLoad(length),
  speedTestStop: () => speed().speedTestStop(),
  interfereTest: () => speed().interfereTest(),
  scanWifiList: (ssid) => pinger().scanWifiList(ssid),
  startLocalDownloadTest: (url) => speed().startLocalDownloadTest(url),
  createTmpFile: async (name, size) => speed().createTmpFile(name, size),
  speedTestUpload: async (address, name, size, sessionId) => speed().speedTestUpload(address, name, size, sessionId),
  speedTestDeleteRemoteFile: async (address, sessionId) => speed().speedTestDeleteRemoteFile(address, sessionId),
};
