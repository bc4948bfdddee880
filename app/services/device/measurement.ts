import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { checkTolvarPorductByOui, formatMac } from '#/core/helpers/mac';
import { measurement, type PingResult } from '#/platform/measurement';
import { getDeviceModel, platformName } from '#/platform/phone';
import { wifi } from '#/platform/wifi';

/** Prepares the module. Call it again after a failed test. */
export const initSpeedTest = () =>
  measurement.init(Urls.nimbo4 + Urls.nimbo4Path.speedTestServer, Constant.isIntlVersion());

/**
 * Calls the handler for each event until `remove()`. All screens get the same events, so recognise your own pings by
 * their address.
 */
export const speedTestAddListener = measurement.addListener;

/** Size in bytes, interval in seconds. Throws if the ping can't start. Emits "pingTestCallback". */
export const pingTestByIp = (address: string, count: number, size: number, interval: number) =>
  measurement.pingTest(address, count, size, interval);

const PACKET_BYTES = 64;

const PERMISSION_TIMEOUT_MS = 60000;

/**
 * Pings an address from the phone, `count` times, once a second. Returns the result, or undefined if none comes in
 * time.
 */
export const ping = (address: string, count: number): Promise<PingResult | undefined> =>
  new Promise((resolve) => {
    const end = (result?: PingResult) => {
      clearTimeout(timer);
      listener.remove();
      resolve(result);
    };
    // An iPhone may first ask the user for permission, and always reports the end.
    const timer = setTimeout(end, platformName === 'ios' ? PERMISSION_TIMEOUT_MS : (count + 3) * 1000);
    const listener = speedTestAddListener('pingTestCallback', 'pingtest', (result) => {
      if (result.address === address) end(result);
    });
    try {
      pingTestByIp(address, count, PACKET_BYTES, 1);
    } catch (error) {
      console.log('ping not started', error);
      end();
    }
  });

/** Emits "pingGateWayTest". */
export const gateWayDelayTest = () => measurement.gateWayDelayTest();
/** Emits "pingDnsTest" on iOS, elsewhere "pingTestCallback". */
export const dnsDelayTest = () => measurement.dnsDelayTest();
/** Emits "speedDelayTest". */
export const startDelayTest = () => measurement.startDelayTest();

/** Emits "downloadProgress". Length in seconds. */
export const startDownloadTest = (length?: number) => measurement.testDownload(length);
/** Emits "uploadProgress". Length in seconds. */
export const startUploadTest = (length?: number) => measurement.testupLoad(length);
export const stopSpeedTest = () => measurement.speedTestStop();

export const interfereTest = () => measurement.interfereTest();
export const scanWifiList = (ssid: string) => measurement.scanWifiList(ssid);

// The speed between the phone and the access point that it is on.

export const createTmpFile = (name: string, size: number) => measurement.createTmpFile(name, size);
export const speedTestUpload = (name: string, size: number, sid: string) =>
  measurement.speedTestUpload(Urls.kestro254, name, size, sid);
export const speedTestDeleteRemoteFile = (sid: string) => measurement.speedTestDeleteRemoteFile(Urls.kestro254, sid);
export const startLocalDownloadTest = (url: string) => measurement.startLocalDownloadTest(url);

/** The phone's model. */
export const getMobileMode = (handler: (model: string) => void) => handler(getDeviceModel());

let vendors: Promise<Record<string, string>> | undefined;

/** Loads the table once. In a browser it comes over the network, so after a failure the next call tries again. */
const loadVendors = () => {
  vendors ??= import('./apVendors.json').then(
    // Not every bundler puts the table under `default`.
    (table) => table.default ?? table,
    () => {
      vendors = undefined;
      return {};
    },
  );
  return vendors;
};

/** Loads the table of other makers' access points. */
export const initApOui = () => void loadVendors();

/** Returns the maker of the device with this MAC, or an empty text if it isn't known. */
export const getDeviceOui = async (mac: string): Promise<string> => {
  const id = formatMac(mac).toUpperCase();
  return checkTolvarPorductByOui(id) ? 'Tolvar' : ((await loadVendors())[id.slice(0, 8)] ?? '');
};

/** Calls the handler with the maker of the access point that the phone is on. */
export const getApOui = async (handler: (vendor: string) => void) =>
  handler(await getDeviceOui(await wifi.getBSSID().catch(() => '')));
