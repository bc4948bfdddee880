import type { WeekSchedule } from '#/core/helpers/weekday';
import type { Flag } from '../Flag';
import { hasSessionEnded } from './DeviceError';
import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';
import { type Stamps, stamp } from './stamp';
import { kestroSysinfo } from './systemInfo';
import type { WanLanConfig } from './wanLan';

/** Unknown fields are sent back to the device unchanged. */
export type Ssid = {
  ssidName: string;
  /** Its number: text at devices, a number in the cloud. */
  wlanId?: number | string;
  /** Its id in the cloud. */
  id?: number | string;
  ssid_id?: number | string;
  /** "ap". */
  mode?: string;
  /** "utf-8" or "gbk". */
  ssidEncode?: string;
  enable?: Flag;
  ishidden?: Flag;
  /** The `radioIndex` values of the radios it is on, joined by commas. */
  relatedRadio?: string;
  /** Whether clients that can use 5 GHz are led to it. */
  bandSelectEnable?: Flag;
  /** Wi-Fi 6. */
  axMode?: Flag;
  /** Whether games get priority. Wireless bridges call it `xpress`. */
  xpressEnable?: Flag;
  xpress?: Flag;
  encryptionMode?: string;
  password?: string;
  /** Whether each user has his own key. */
  ppskEnable?: Flag;
  authEnable?: Flag;
  /** How clients sign in at a server. */
  authEntity?: object;
  radiusServerAll?: object[];
  /** "bridge" or "nat". */
  fowardType?: string;
  vlanId?: number | string;
  /** Whether it is for guests. Only in the cloud: at devices, guests have the Wi-Fi with the number 8. */
  isGuest?: Flag;
  /** Whether clients are kept apart from each other. Only at devices. */
  guest?: Flag;
  /** Limits each client. Rates are in kilobytes per second; empty: no limit. */
  qosEnable?: Flag;
  upRate?: number | string;
  downRate?: number | string;
  /** Limits all clients together. */
  wlanQosEnable?: Flag;
  wlanUpRate?: number | string;
  wlanDownRate?: number | string;
  /** How many clients may join. 0: any number. */
  usersLimit?: number;
  supportTmngt?: boolean;
  /** When it is on. "def": at the times of `ssidTmngInfo`. "all": always. */
  tmngt?: { tmngtName: string; tmmode: string; ssidTmngInfo: WeekSchedule | null };
};

export type Radio = {
  /** "1", "2" or "3". */
  radioIndex: string;
  /** "2.4G" or "5G". */
  type: string;
  channel?: string;
  txpower?: string;
  country?: string;
  /** "11ng", "11ac" … */
  hwmode?: string;
  bandWidth?: string;
  enable?: string;
  maxSta?: string;
};

/** The Wi-Fi settings of a whole network, kept by its main device and written only as a whole. */
export type WirelessConfig = Stamps & {
  networkId?: string;
  groupId?: string;
  radioList?: Radio[];
  ssidList?: Ssid[];
};

export const kestroGetWirelessUrl = deviceCommand({
  timeout: 15000,
  method: 'acConfig.get',
  module: 'wireless',
  form: 'guarded',
  fallback: 'utils.notGetWifiListNow',
  needsData: true,
  result: as<WirelessConfig>,
});

export const kestroGetWireless = (network: DeviceNetwork) =>
  kestroGetWirelessUrl(network.mainDeviceUrl, network.kestroUserToken);

export const kestroSetWirelessUrl = deviceCommand(
  (host: Host, sid: Sid, document: WirelessConfig, fallback?: string) => ({
    host,
    sid,
    path: 'quickset',
    method: 'acConfig.set',
    module: 'wireless',
    data: document,
    form: 'guarded',
    fallback: fallback ?? 'utils.invalidThisOperateNowTip',
    result: () => true,
  }),
);

/** Lets the clients of every SSID be bridged ("bridge") or routed ("nat"). */
export const setFowardType = (document: WirelessConfig, fowardType: string) => {
  for (const ssid of document.ssidList ?? []) ssid.fowardType = fowardType;
};

type WirelessCheck = {
  code: number;
  /** The main device is a single access point that acts as the router. */
  isSignleAp: boolean;
  needSetWireless: boolean;
  /** What to write with the WAN line when `needSetWireless` is set. */
  wirelessConfig: Partial<WirelessConfig>;
};

/**
 * Checks whether an access point has to give its Wi-Fi clients addresses of their own, since its Internet line changes
 * from DHCP to a fixed address or a PPPoE account. If so, `wirelessConfig` has the Wi-Fi settings to write. Reads from
 * the default address, because `kestroSetWanWireless` writes to it.
 */
export const checkNeedSetWireless = async (
  network: DeviceNetwork,
  currentProto: string | undefined,
  newProto: string | undefined,
  time: number,
): Promise<WirelessCheck> => {
  const check: WirelessCheck = { code: 0, isSignleAp: false, needSetWireless: false, wirelessConfig: {} };
  if (currentProto !== 'dhcp' || (newProto !== 'static' && newProto !== 'pppoe')) return check;
  const { productType } = await kestroSysinfo(network.kestroUserToken);
  const isAccessPoint = productType === 'KIV';
  if (!isAccessPoint) return check;
  check.isSignleAp = true;
  const document = await kestroGetWirelessUrl(undefined, network.kestroUserToken);
  if (!document.ssidList?.length) return check;
  setFowardType(document, 'nat');
  return { ...check, needSetWireless: true, wirelessConfig: stamp(document, time) };
};

type QuickSettings = { network: WanLanConfig; wireless: Partial<WirelessConfig> };

/** Writes the network's ports and its Wi-Fi together, at the default address. */
export const kestroSetWanWireless = deviceCommand(
  (network: DeviceNetwork, ports: WanLanConfig, wireless: Partial<WirelessConfig>) => ({
    sid: network.kestroUserToken,
    path: 'common',
    method: 'setQuickInfo',
    params: { network: ports, wireless } satisfies QuickSettings,
    form: 'guarded',
    fallback: (error) => (hasSessionEnded(error) ? 'utils.kestroLoginExpireTip' : 'utils.invalidOperateNowTip'),
    result: () => true,
  }),
);
