import { isGivenName } from '#/core/helpers/deviceInfo';

/** The grade of a link over the air. */
export type LinkQuality = 'best' | 'good' | 'bad';

/** A bridge as the list of pairs shows it. */
export type WdsPairDevice = {
  sn: string;
  /** With colons. */
  mac: string;
  /** "ap" or "cpe", in any case. */
  role: string;
  dev_type: string;
  /** Its factory name until it gets one of its own. */
  hostname?: string;
  userIp?: string;
  /** "0": it belongs to no network. */
  networkId: string;
  networkName: string;
  /** dBm. */
  rssi?: string | number;
  /** Mbps. */
  tx_speed?: string | number;
  /** Seconds since its link came up. */
  connectTime?: string | number;
  channel?: string | null;
  linkQuality?: LinkQuality;
  /** The phone speaks to this one. */
  isCurrentConnect?: boolean;
};

/** The same with all that the bridge tells of itself. */
export type BridgeDetail = WdsPairDevice & {
  softversion?: string;
  hardversion?: string;
  /** The Wi-Fi that links the pair. */
  ssid?: string;
  /** Seconds since its start. */
  onlineTime?: string | number;
  /** Noise on the channel in dBm, and how busy it is, from 0 to 255. */
  channf?: string | number;
  chutil?: string | number;
  /** The channel that it had to leave for a radar, and when. */
  dch?: string | number;
  dtm?: string;
};

/** Two ends of a link, or one that lacks the other. */
export type WdsPair = {
  /** The end at the recorder first. */
  deviceList: WdsPairDevice[];
  rssiQuality: LinkQuality;
  /** When the link came up. */
  createTime: string;
  /** 1: the phone speaks to one of them; 2: the other end is missing; 3: a weak link; 100: all is well. */
  warnLevel: number;
};

export type WdsPairEntry = { list_pair: WdsPair };

/** As it stands in the short list. */
export type ShortEntry = {
  sn: string;
  mac: string;
  /** Role, model, host name and address. */
  rl: string;
  dt: string;
  hn?: string;
  ip?: string;
  /** Its network's id and name. */
  nid: string;
  nn: string;
  /** Signal, rate, age of the link, and channel. */
  rs?: string | number;
  ts?: string | number;
  ct?: string | number;
  ch?: string | null;
};

const BRIDGE_WIFI_PREFIX = '@Tolvar-b';

/** A bridge's own Wi-Fi, by which it can be managed whatever else it is told. */
export const getWifiName = (mac: string): string =>
  `${BRIDGE_WIFI_PREFIX}${mac.replaceAll(':', '').slice(-4).toUpperCase()}`;

export const isBridgeWifi = (ssid: string): boolean => ssid.startsWith(BRIDGE_WIFI_PREFIX);

/** Whether somebody has given the bridge a name. */
export const isNamedBridge = ({ hostname }: { hostname?: string }): boolean => isGivenName(hostname);
