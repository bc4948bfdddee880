import { sessionEnded } from './DeviceError';
import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';
import { type Stamps, stamp } from './stamp';
import { kestroSysinfo } from './systemInfo';

/** Switches are the texts "true" and "false". Fields that we don't know travel back to the device as they came. */
export type Ssid = {
  ssidName: string;
  wlanId?: number | string;
  /** The `radioIndex` values of the radios it is on, joined by commas. */
  relatedRadio?: string;
  encryptionMode?: string;
  password?: string;
  /** "bridge" or "nat". */
  fowardType?: string;
  [field: string]: unknown;
};

export type Radio = {
  /** "1", "2" or "3". */
  radioIndex: string;
  /** "2.4G" or "5G". */
  type: string;
  channel?: string;
  txpower?: string;
  country?: string;
  bandWidth?: string;
  enable?: string;
  maxSta?: string;
  [field: string]: unknown;
};

/** The Wi-Fi settings of a whole network, kept by its main device and written only as a whole. */
export type WirelessConfig = Stamps & {
  networkId?: string;
  groupId?: string;
  radioList?: Radio[];
  ssidList?: Ssid[];
  [field: string]: unknown;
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

const newRadio = (radioIndex: string, type: string, hwmode: string): Radio => ({
  radioIndex,
  type,
  channel: 'auto',
  country: 'CN',
  hwmode,
  txpower: 'auto',
  enable: 'true',
  maxSta: '64',
});

const accessOf = (ssidName: string, password = '') => ({
  ssidName,
  encryptionMode: password ? 'wpa_wpa2-psk' : 'open',
  password,
});

const newSsid = (ssidName: string, password?: string): Ssid => ({
  wlanId: '1',
  relatedRadio: '1,2',
  mode: 'ap',
  ssidEncode: 'utf-8',
  ishidden: 'false',
  enable: 'true',
  ...accessOf(ssidName, password),
  fowardType: 'bridge',
  vlanId: '1',
  bandSelectEnable: 'false',
  guest: 'false',
});

/** The document that gives a network its first SSID: the device's own, or a new one when the device has none. */
export const kestroNewWireless = async (
  network: DeviceNetwork,
  ssidName: string,
  password: string | undefined,
  time: number,
): Promise<WirelessConfig> => {
  let document = await kestroGetWireless(network);
  const { ssidList = [], radioList = [] } = document;
  const [first] = ssidList;
  if (first) {
    stamp(document, time);
    Object.assign(first, accessOf(ssidName, password));
  } else if (radioList.length) {
    const relatedRadio = radioList.length === 1 ? '1' : '1, 2';
    document.ssidList = [{ ...newSsid(ssidName, password), relatedRadio }];
  } else {
    document = stamp(
      {
        version: '1.0.0',
        networkId: network.lnid,
        groupId: network.lgid,
        apIsolate: 'false',
        ssidIsolate: 'false',
        radioList: [newRadio('1', '2.4G', '11ng'), newRadio('2', '5G', '11ac')],
        ssidList: [newSsid(ssidName, password)],
      },
      time,
    );
  }
  if (password === undefined) delete document.ssidList?.[0]?.password;
  return document;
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
 * Whether a new kind of WAN line makes the device at the default address route its Wi-Fi clients. Reads there, since the
 * combined write goes there.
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
  if (productType !== 'KIV') return check;
  check.isSignleAp = true;
  const document = await kestroGetWirelessUrl(undefined, network.kestroUserToken);
  if (!document.ssidList?.length) return check;
  setFowardType(document, 'nat');
  return { ...check, needSetWireless: true, wirelessConfig: stamp(document, time) };
};

/** Writes the network's ports and its Wi-Fi together, at the default address. */
export const kestroSetWanWireless = deviceCommand(
  (network: DeviceNetwork, ports: object, wireless: Partial<WirelessConfig>) => ({
    sid: network.kestroUserToken,
    path: 'common',
    method: 'setQuickInfo',
    params: { network: ports, wireless },
    form: 'guarded',
    fallback: (error) => (sessionEnded(error) ? 'utils.kestroLoginExpireTip' : 'utils.invalidOperateNowTip'),
    result: () => true,
  }),
);
