import { I18n } from '#/core/text/I18n';
import { textOf, withMessage } from '../DeviceError';
import { as, deviceCommand, type Host, type Sid } from '../deviceCommand';
import { type Stamps, stamp } from '../stamp';
import type { WanLanConfig, WanLine } from '../wanLan';
import type { Radio, Ssid } from '../wireless';
import { type BridgeSn, toBridge } from './bridgeCall';

/**
 * `sn`: the bridges to write to. An empty list means all bridges of the network, undefined the bridge that gets the
 * call.
 */
type BridgeSelection = { sn?: string[] };

export type BridgeNetwork = WanLanConfig & BridgeSelection;
/** `distance`: metres, or "auto". */
export type BridgeRadio = Radio & { distance?: string };
type BridgeRadios = Stamps & BridgeSelection & { radioList?: BridgeRadio[] };
/** The wireless link between two bridges. */
type PykWireless = Stamps & BridgeSelection & { radioList?: Radio[]; ssidList?: Ssid[] };
type BridgeCountry = Stamps & BridgeSelection & { radioList?: { country: string; type: string }[]; delay?: string };
/** The Wi-Fi over which phones manage the bridges. */
export type MgrWireless = Stamps & BridgeSelection & { ssidList?: Ssid[] };
/** `networkId` "0": the bridge belongs to no network. */
export type BridgeNetworkId = BridgeSelection & {
  networkId: string;
  networkName: string;
  parentGroupId?: string | number;
};

const expiredText = 'utils.kestroLoginDate';

/** Makes the command that reads a document. */
const readerOf = <T>(method: 'devConfig.get' | 'acConfig.get' | 'devSta.get', module: string) =>
  deviceCommand((weburl: Host, sid: Sid, longWait?: boolean, sn: BridgeSn = null) => ({
    ...toBridge(weburl, sid, sn, longWait),
    method,
    module,
    form: 'guarded',
    expired: expiredText,
    needsData: true,
    result: as<T>,
  }));

/** Makes the command that writes a document. */
const writerOf = <Document extends BridgeSelection>(
  method: 'devConfig.set' | 'acConfig.set' | 'devSta.set',
  module: string,
  timeout?: number,
) =>
  deviceCommand((weburl: Host, sid: Sid, longWait: boolean, data: Document) => ({
    ...toBridge(weburl, sid, null, longWait, timeout),
    method,
    module,
    data,
    form: 'guarded',
    expired: expiredText,
    result: () => true as const,
  }));

/** Addresses a document only to the bridge `sn`, or without it to the bridge that gets the call. */
const addressTo = <T extends BridgeSelection>(document: T, sn: BridgeSn): T => ({
  ...document,
  sn: sn ? [sn] : undefined,
});

export const nbGetNetworkConfig = readerOf<BridgeNetwork>('devConfig.get', 'network');
const writeNetwork = writerOf<BridgeNetwork>('devConfig.set', 'network');

/** `dns`: addresses with a blank between them. */
export type BridgeAddress = {
  proto: string;
  static_ip?: string;
  static_mask?: string;
  static_gateway?: string;
  dns?: string;
};

/**
 * Sets whether a wireless bridge has a fixed address or gets one from the network. `sn`: the bridge to change, if it
 * isn't the one that gets the call. `longWait`: allows more time for the answer.
 */
export const nbSetNetworkConfig = async (
  weburl: Host,
  sid: Sid,
  cfg: BridgeAddress,
  longWait = false,
  sn: BridgeSn = null,
) => {
  const document = stamp(await nbGetNetworkConfig(weburl, sid, longWait, sn));
  const { proto, static_ip: ipaddr, static_mask: netmask, static_gateway: gateway, dns } = cfg;
  const line: WanLine =
    proto === 'static'
      ? { proto, ipaddr, netmask, gateway, ...(dns && ({ dns } satisfies Partial<WanLine>)) }
      : { proto };
  document.wan = [line, ...(document.wan ?? []).slice(1)];
  return writeNetwork(weburl, sid, longWait, addressTo(document, sn));
};

export const nbGetRadioConfig = readerOf<BridgeRadios>('devConfig.get', 'radio');
const writeRadio = writerOf<BridgeRadios>('devConfig.set', 'radio');

/** Changes the radio of the link. Omitted fields stay. */
export const nbSetRadioConfig = async (
  weburl: Host,
  sid: Sid,
  cfg: Partial<Pick<BridgeRadio, 'channel' | 'txpower' | 'distance'>>,
  longWait = false,
  sn: BridgeSn = null,
) => {
  const document = stamp(await nbGetRadioConfig(weburl, sid, longWait, sn));
  const { channel, txpower, distance } = cfg;
  const changes = Object.entries({ channel, txpower, distance }).filter(([, value]) => value !== undefined);
  Object.assign(document.radioList?.[0] ?? {}, Object.fromEntries(changes));
  return writeRadio(weburl, sid, longWait, addressTo(document, sn));
};

export const nbGetPykWireless = readerOf<PykWireless>('devConfig.get', 'pyk_wireless');
const writePykWireless = writerOf<PykWireless>('devConfig.set', 'pyk_wireless', 16000);

/** Sets the width of the link's channel, in MHz. */
export const nbSetPykBandWidth = async (
  weburl: Host,
  sid: Sid,
  bandWidth: string,
  longWait = false,
  sn: BridgeSn = null,
) => {
  const document = stamp(await nbGetPykWireless(weburl, sid, longWait, sn));
  const [radio] = document.radioList ?? [];
  if (radio) radio.bandWidth = bandWidth;
  return writePykWireless(weburl, sid, longWait, addressTo(document, sn));
};

export const nbGetCountryCode = readerOf<BridgeCountry>('devConfig.get', 'country_code');
const writeCountry = writerOf<BridgeCountry>('devConfig.set', 'country_code', 16000);

/** Sets the country whose rules all bridges of the network follow. */
export const nbSetPykCountryCode = async (weburl: Host, sid: Sid, country: string, longWait = false) => {
  const current = await nbGetCountryCode(weburl, sid, longWait);
  const document: Partial<BridgeCountry> = current.radioList?.length
    ? { ...current, radioList: current.radioList.map((radio) => ({ ...radio, country })) }
    : { radioList: ['5G', '2.4G'].map((type) => ({ country, type })) };
  return writeCountry(weburl, sid, longWait, { ...stamp(document), sn: [], delay: '5' });
};

type CountryList = { name: string; shortName: string }[];
/** The channels that the bridge's own country allows. */
type ChannelList = Record<'channel_2G' | 'channel_5G', { channel: string | number }[]>;
type CountryAnswer<Q> = Q extends 'channellist' ? ChannelList : CountryList;

const readCountryData = deviceCommand((weburl: Host, sid: Sid, qry_type: string, longWait: boolean) => ({
  ...toBridge(weburl, sid, null, longWait),
  method: 'devSta.get',
  module: 'country_channel',
  data: { qry_type },
  form: 'guarded',
  expired: expiredText,
  needsData: true,
}));

export const nbGetPykCountryRadio = <Q extends 'countrylist' | 'channellist' = 'countrylist'>(
  weburl: Host,
  sid: Sid,
  qryType = 'countrylist' as Q,
  longWait = false,
): Promise<CountryAnswer<Q>> => readCountryData(weburl, sid, qryType, longWait);

export const nbGetMgrWireless = readerOf<MgrWireless>('acConfig.get', 'wireless');
const writeMgrWireless = writerOf<MgrWireless>('acConfig.set', 'wireless');
const switchMgrWireless = writerOf<BridgeSelection & { mngssidStatus: string }>('devSta.set', 'rmt_mngssid');

/** Throws a text that says to try again later. */
const throwTryLater = (error: unknown) => {
  throw withMessage(I18n.t('utils.operationCannotPerformedTemporarily', { reasonEn: textOf(error) }), error);
};

const firstMgrSsid: Omit<Ssid, 'ssidName'> = {
  bandSelectEnable: 'false',
  relatedRadio: '1,2',
  wlanId: '1',
  fowardType: 'nat',
  guest: 'false',
  xpress: 'false',
  mode: 'ap',
  vlanId: '1',
};

/**
 * Switches the Wi-Fi over which phones manage wireless bridges on or off, at all bridges of the network. Sets its name
 * and password if it is on; an empty password leaves it open. `hidden`: 1 or true hides its name. `longWait`: allows
 * more time for the answer. `sn`: sets name and password only at this bridge, but at all if the present settings name no
 * bridges.
 */
export const nbSetMgrWireless = async (
  weburl: Host,
  sid: Sid,
  enable: boolean,
  ssidName: string,
  password: string,
  hidden: number | boolean,
  longWait = false,
  sn: BridgeSn = null,
) => {
  const document = await nbGetMgrWireless(weburl, sid, longWait, sn).catch(throwTryLater);
  const currentSsids = document.ssidList?.length ? document.ssidList : undefined;
  const wantedFields: Ssid = {
    ssidName,
    password,
    encryptionMode: password ? 'wpa-psk' : 'open',
    ishidden: `${Number(hidden) === 1}`,
    ssidEncode: 'utf-8',
  };
  document.ssidList = currentSsids
    ? currentSsids.map((ssid): Ssid => ({ ...ssid, ...(enable && wantedFields), enable: `${enable}` }))
    : [{ ...firstMgrSsid, ...wantedFields, password: password || undefined, enable: `${enable}` }];
  document.sn = sn && document.sn?.length ? [sn] : [];
  await switchMgrWireless(weburl, sid, longWait, { sn: [], mngssidStatus: `${enable}` }).catch(throwTryLater);
  return writeMgrWireless(weburl, sid, longWait, stamp(document));
};

export const nbGetNetworkId = readerOf<BridgeNetworkId>('devSta.get', 'networkId');
const writeNetworkId = writerOf<BridgeNetworkId>('devSta.set', 'networkId');

/**
 * Moves the wireless bridge `sn` into a network, or without `sn` all bridges of the present network. `longWait`: allows
 * more time for the answer.
 */
export const nbSetNetworkId = async (
  weburl: Host,
  sid: Sid,
  networkId: string,
  networkName: string,
  parentGroupId: string | number | null = null,
  longWait = false,
  sn: BridgeSn = null,
) => {
  const document = await nbGetNetworkId(weburl, sid, longWait, sn).catch(throwTryLater);
  const group = parentGroupId === null ? {} : { parentGroupId };
  return writeNetworkId(weburl, sid, longWait, {
    ...document,
    networkId,
    networkName,
    ...group,
    sn: sn ? [sn] : [],
  });
};
