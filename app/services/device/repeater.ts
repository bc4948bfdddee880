import { I18n } from '#/core/text/I18n';
import { type DeviceResult, deviceCommand, type Host, type Sid } from './deviceCommand';

/** `data.repeater.radio` names the radio of the upstream link. */
export const getKestroRepeaterStatus = deviceCommand({
  method: 'devSta.get',
  module: 'repeater_status',
  form: 'record',
});

/** A Wi-Fi that a router hears; more fields than these. */
export type HeardWifi = {
  ssid: string;
  bssid: string;
  channel: string;
  extCh: string;
  authMode: string;
  encrypType: string;
  ssidEncode: string;
  rssi: number;
  type: '2.4G' | '5G';
};
type ScanResult = { apList?: HeardWifi[] };

const strongestFirst = (list: HeardWifi[]) => list.sort((a, b) => b.rssi - a.rssi);

/** Makes a device search for Wi-Fis with one of its radios, "5G" or "24G". Returns them, strongest first. */
export const kestroRepeaterScanRadio = deviceCommand((host: Host, sid: Sid, radio: string) => ({
  host,
  sid,
  timeout: 15000,
  method: 'devSta.get',
  module: 'repeater_scan',
  data: { radio },
  noParse: true,
  form: 'record',
  result: (scan?: ScanResult): ScanResult => {
    if (!scan) throw new Error(I18n.t('utils.netIsNotGoodTip'));
    if (!Array.isArray(scan.apList)) return scan;
    const type = radio === '5G' ? '5G' : '2.4G';
    const wifis = scan.apList.map(
      (wifi) => ({ ...wifi, rssi: Number.parseInt(`${wifi.rssi}`, 10) || -100, type }) as const,
    );
    return { ...scan, apList: strongestFirst(wifis) };
  },
}));

/**
 * The Wi-Fis that a router hears, strongest first. Without `radio`, scans with both radios, one after the other, and
 * leaves out a radio that fails.
 */
export const kestroRepeaterScan = async (host: Host, sid: Sid, radio?: string): Promise<DeviceResult<ScanResult>> => {
  if (radio) return kestroRepeaterScanRadio(host, sid, radio);
  const high = await kestroRepeaterScanRadio(host, sid, '5G');
  const low = await kestroRepeaterScanRadio(host, sid, '24G');
  if (!high.success && !low.success) return low;
  const lists = [high, low].map(({ success, data }) => (success && data?.apList) || []);
  return { code: 0, success: true, msg: '', data: { apList: strongestFirst(lists.flat()) } };
};

/** The Wi-Fi that a home router repeats, and the router's own. `pwd`: the password for managing it. */
export type RepeaterConfig = {
  host: {
    repeater: Partial<Omit<HeardWifi, 'rssi' | 'ssid'>> & {
      enable: string;
      ssid: string;
      rssi: string;
      ssidPwd: string;
      wpaPsk: string;
      kestroPassword: string;
      ssid2G?: string;
      ssid5G?: string;
      newSsidPwd: string;
    };
    radio: '5G' | '24G';
    wifi: { ssid?: string; key: string; ssid5G?: string; encryption: string };
  };
  lnid: string;
  networkName: string;
  parentGroupId: string;
  pwd: string;
};

/** Makes a home router take its internet from another Wi-Fi, and gives it its network, Wi-Fi and password. */
export const setWimWirelessRepeater = deviceCommand((host: Host, sid: Sid, document: RepeaterConfig) => ({
  host,
  sid,
  timeout: 15000,
  path: 'wireless',
  method: 'setRepeater',
  params: document,
  once: true,
  form: 'record',
}));

/** The link between a wireless bridge and the far end at `remoteIp`. `host`: the device that asks for it. */
export const kestroGetWirelessBridgeQuality = deviceCommand((sid: Sid, remoteIp: string, host?: Host) => ({
  host,
  sid,
  method: 'devSta.get',
  module: 'apcliInfo',
  params: { remoteIp },
  form: 'record',
}));
