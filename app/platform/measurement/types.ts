import type { Subscription } from '../subscription';

export type MeasurementChannel = 'speed' | 'pingtest';

export type PingResult = {
  address: string;
  /** Percent; 100: nothing answered. */
  lossRate: number;
  /** Milliseconds; -1: lost. */
  delay: number;
  pingOk: boolean;
};

/** A download announces the test servers first. Both report samples, then end once. */
type TestProgress = { startTime: number } & (
  | { status: 'server' /** JSON: `{server: [{url, sponsor}], isp}`. */; serverInfo: string }
  | { status: 'failed'; errorCode: string }
);

/** Rates are Mbps. */
export type DownloadProgress =
  | TestProgress
  | { startTime: number; status: 'testing'; downloadTemp: number; url: string }
  | { startTime: number; status: 'finished'; downloadAvg: number };

export type UploadProgress =
  | TestProgress
  | { startTime: number; status: 'testing'; uploadTemp: number; url: string }
  | { startTime: number; status: 'finished'; uploadAvg: number };

export type LocalDownloadProgress =
  | { status: 'testing'; downloadTemp: number }
  | { status: 'finished'; downloadAvg: number }
  | { status: 'failed'; errorCode: string };

export type DelayResult = { speedDelay: number; isp: string; publicIp: string };

/** An entry of an interference scan. */
export type NeighbourNetwork = {
  type: '2.4G' | '5G';
  channel: number;
  rssi: number;
  /** Channel width: 0, 1 or 2 for 20, 40 or 80 MHz. */
  cw: number;
  ssid: string;
  bssid: string;
};

export type InterferenceResult = {
  /** Undefined when it could not be measured: neither fine nor disturbed. */
  isInterfereOk: boolean | undefined;
  channel: number;
  bestChannel: number;
  /** JSON: `NeighbourNetwork[]`. */
  scanResult: string;
};

export type MeasurementEvents = {
  pingTestCallback: PingResult;
  pingGateWayTest: PingResult;
  /** iOS; elsewhere the DNS test answers as "pingTestCallback". */
  pingDnsTest: PingResult;
  /** `scanResult`: JSON of the access points that serve the SSID, as `WifiEntry[]` of the Wi-Fi. */
  scanWifiList: { scanResult: string };
  speedDelayTest: DelayResult;
  downloadProgress: DownloadProgress;
  uploadProgress: UploadProgress;
  downloadLocalProgress: LocalDownloadProgress;
  interfereTest: InterferenceResult;
};

/** Each measurement reports its result as an event, also if nothing was reached. */
export type Measurement = {
  addListener<E extends keyof MeasurementEvents>(
    event: E,
    channel: MeasurementChannel,
    handler: (payload: MeasurementEvents[E]) => void,
  ): Subscription;

  /** `serverList`: where the list of test servers is fetched. */
  init(serverList?: string, isIntl?: boolean): void;
  /** Size in bytes, interval in seconds. */
  pingTest(address: string, count: number, size: number, interval: number): void;
  gateWayDelayTest(): void;
  dnsDelayTest(): void;
  startDelayTest(): void;
  /** Length in seconds. */
  testDownload(length?: number): void;
  testupLoad(length?: number): void;
  speedTestStop(): void;
  interfereTest(): void;
  scanWifiList(ssid: string): void;

  startLocalDownloadTest(url: string): void;
  /** 0 when the file was made. */
  createTmpFile(name: string, size: number): Promise<number>;
  /** Uploads such a file to the access point at `address` and gives the rate in Kbps. */
  speedTestUpload(address: string, name: string, size: number, sessionId: string): Promise<number>;
  speedTestDeleteRemoteFile(address: string, sessionId: string): Promise<void>;
};
