import { I18n } from '#/core/text/I18n';
import { reworded } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { stampFor } from '#/services/device/stamp';
import {
  type LanEntry,
  lineOf,
  readPorts,
  type WanLanConfig,
  type WanLine,
  type WanSettings,
  writePorts,
  writeWanAndLan,
} from '#/services/device/wanLan';
import { checkNeedSetWireless, kestroGetWirelessUrl, kestroSetWanWireless } from '#/services/device/wireless';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';

/** Keeps the first WAN line on the network, when one is given. */
export const kestroGetWanUrl = async (
  host: Host,
  sid: Sid,
  network?: OnSiteNetwork,
  store = false,
): Promise<WanLanConfig> => {
  const document = await readPorts(host, sid);
  const wanInfo = document.wan?.[0];
  if (network && wanInfo) await keepOnRecord(network, { wanInfo }, store);
  return document;
};

export const kestroGetWan = (network: OnSiteNetwork, store = false) =>
  kestroGetWanUrl(undefined, network.kestroUserToken, network, store);

/** The same for the first LAN entry. */
export const kestroGetLan = async (
  host: Host,
  sid: Sid,
  network: OnSiteNetwork,
  store = false,
): Promise<WanLanConfig> => {
  const document = await readPorts(host, sid, 'utils.invalidThisOperateNowTip2');
  const lanInfo = document.lan?.[0];
  if (lanInfo) await keepOnRecord(network, { lanInfo }, store);
  return document;
};

const withFirst = <T>(list: T[] | undefined, first: T): T[] => [first, ...(list ?? []).slice(1)];

export type WanWritten = {
  code: number;
  /** The main device is a single access point that acts as the router. */
  isSignleAp: boolean;
  /** The Wi-Fi settings were written with the WAN line. */
  isSetWireless: boolean;
};

/** Makes the settings the whole first WAN line of the network's main device. */
export const kestroSetWan = async (
  network: OnSiteNetwork,
  settings: WanSettings,
  store = false,
): Promise<WanWritten> => {
  const sid = network.kestroUserToken;
  const document = stampFor(network, await kestroGetWan(network));
  const before = document.wan?.[0]?.proto;
  const line = lineOf(settings);
  if (settings.tag !== undefined) Object.assign(line, { tag: settings.tag, vlanid: settings.vlanid });
  document.wan = withFirst(document.wan, line);

  const check = await checkNeedSetWireless(network, before, settings.proto, document.configId);
  const { isSignleAp, needSetWireless, wirelessConfig } = check;
  if (needSetWireless) {
    await kestroSetWanWireless(network, document, wirelessConfig);
    await keepOnRecord(network, { fowardType: wirelessConfig.ssidList?.[0]?.fowardType }, store);
  } else {
    await writePorts(undefined, sid, document);
  }
  await keepOnRecord(network, { wanInfo: line }, store);
  return { code: 0, isSignleAp, isSetWireless: needSetWireless };
};

/** The same for any one device, whose Wi-Fi settings stay as they are. */
export const kestroSetWanDevice = async (
  host: Host,
  network: OnSiteNetwork,
  settings: WanSettings,
  store = false,
): Promise<WanWritten> => {
  const sid = network.kestroUserToken;
  const document = stampFor(network, await kestroGetWanUrl(host, sid, network));
  const line = lineOf(settings);
  await writePorts(host, sid, { ...document, wan: withFirst(document.wan, line) });
  await keepOnRecord(network, { wanInfo: line }, store);
  return { code: 0, isSignleAp: false, isSetWireless: false };
};

/** Makes the entry the first of the device's LAN entries. */
export const kestroSetLan = async (host: Host, sid: Sid, network: OnSiteNetwork, entry: LanEntry, store = false) => {
  const document = stampFor(network, await kestroGetLan(host, sid, network));
  await writePorts(host, sid, { ...document, lan: withFirst(document.lan, { ...entry }) });
  await keepOnRecord(network, { lanInfo: { ...entry } }, store);
  return true;
};

/** Replaces the given lists on the network's main device. Gives the device's reply. */
export const kestroSetWanAndLan = async (
  network: OnSiteNetwork,
  lists: { wan?: WanLine[]; lan?: LanEntry[] },
  store = false,
) => {
  const document = stampFor(network, await kestroGetWan(network));
  const { wan = document.wan ?? [], lan = document.lan ?? [] } = lists;
  const counts = { wanNum: `${wan.length}`, lanNum: `${lan.length}` };
  const reply = await writeWanAndLan(network.kestroUserToken, { ...document, wan, lan, ...counts });
  await keepOnRecord(network, { wanInfo: wan }, store);
  return reply;
};

/** Replaces the given lists of the main device's ports, and writes them together with the network's Wi-Fi. */
export const kestroSetNetworkWireless = async (
  network: OnSiteNetwork,
  { wan, lan }: { wan?: WanLine[]; lan?: LanEntry[] } = {},
) => {
  try {
    const ports = stampFor(network, await kestroGetWan(network));
    if (wan) ports.wan = wan;
    if (lan) ports.lan = lan;
    const wireless = await kestroGetWirelessUrl(undefined, network.kestroUserToken);
    return await kestroSetWanWireless(network, ports, wireless);
  } catch (error) {
    throw reworded(I18n.t('utils.invalidThisOperateNowTip2'), error);
  }
};
