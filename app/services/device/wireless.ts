import { sessionEnded } from './DeviceError';
import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';
import { type Stamps, stamp } from './stamp';
import { kestroSysinfo } from './systemInfo';

/** On/off fields are the texts "true" and "false". Unknown fields are sent back to the device unchanged. */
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

type WirelessCheck = {
  code: number;
  /** The main device is a single access point that acts as the router. */
  isSignleAp: boolean;
  needSetWireless: boolean;
  /** What to write with the WAN line when `needSetWireless` is set. */
  wirelessConfig: Partial<WirelessConfig>;
};

/**
 * Checks whether a new kind of WAN line makes the device at the default address route its Wi-Fi clients. Reads from that address,
 * because `kestroSetWanWireless` writes to it.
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
