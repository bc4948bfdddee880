import { isGivenName } from '#/core/helpers/deviceInfo';

export type LinkQuality = 'best' | 'good' | 'bad';

/** A bridge as the list of pairs shows it. */
export type WdsPairDevice = {
  sn: string;
  /** With colons. */
  mac: string;
  /** "ap" or "cpe", in upper or lower case. */
  role: string;
  dev_type: string;
  /** Its factory name until a user names it. */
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
  /** The phone is connected to this bridge. */
  isCurrentConnect?: boolean;
};

/** A bridge with everything that it reports about itself. */
export type BridgeDetail = WdsPairDevice & {
  softversion?: string;
  hardversion?: string;
  /** The Wi-Fi that links the pair. */
  ssid?: string;
  /** Seconds since its start. */
  onlineTime?: string | number;
  /** Noise on the channel, in dBm. */
  channf?: string | number;
  /** How busy the channel is, from 0 to 255. */
  chutil?: string | number;
  /** The channel that it had to leave because of a radar. */
  dch?: string | number;
  /** When it had to leave that channel. */
  dtm?: string;
};

/** Both ends of a link, or one end without the other. */
export type WdsPair = {
  /** The end at the recorder first. */
  deviceList: WdsPairDevice[];
  rssiQuality: LinkQuality;
  /** When the link came up. */
  createTime: string;
  /** 1: the phone is connected to one of them; 2: the other end is missing; 3: a weak link; 100: all is well. */
  warnLevel: number;
};

export type WdsPairEntry = { list_pair: WdsPair };

/** A bridge in the short list. */
export type ShortEntry = {
  sn: string;
  mac: string;
  /** Role. */
  rl: string;
  /** Model. */
  dt: string;
  /** Host name. */
  hn?: string;
  ip?: string;
  /** Its network's id. */
  nid: string;
  /** Its network's name. */
  nn: string;
  /** Signal, in dBm. */
  rs?: string | number;
  /** Rate, in Mbps. */
  ts?: string | number;
  /** Seconds since its link came up. */
  ct?: string | number;
  /** Channel. */
  ch?: string | null;
};

const BRIDGE_WIFI_PREFIX = '@Tolvar-b';

/** Returns the name of a bridge's own Wi-Fi, on which it can always be managed. */
export const getWifiName = (mac: string): string =>
  `${BRIDGE_WIFI_PREFIX}${mac.replaceAll(':', '').slice(-4).toUpperCase()}`;

export const isBridgeWifi = (ssid: string): boolean => ssid.startsWith(BRIDGE_WIFI_PREFIX);

export const isNamedBridge = ({ hostname }: { hostname?: string }): boolean => isGivenName(hostname);
