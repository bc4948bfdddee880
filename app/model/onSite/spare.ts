import { I18n } from '#/core/text/I18n';
import { withMessage } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { writeWanAndLan } from '#/services/device/spare/ports';
import { stamp, stampFor } from '#/services/device/stamp';
import {
  type LanEntry,
  lineOf,
  readPorts,
  type WanLanConfig,
  type WanLine,
  type WanSettings,
  writePorts,
} from '#/services/device/wanLan';
import {
  kestroGetWireless,
  kestroGetWirelessUrl,
  kestroSetWanWireless,
  kestroSetWirelessUrl,
  setFowardType,
} from '#/services/device/wireless';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';
import { kestroGetWan, kestroGetWanUrl, type WanResult, withFirst } from './wan';
import { idToKeep } from './wireless';

// Nobody uses these today.

/** Reads a device's ports, and keeps the first LAN entry on the network. */
export const kestroGetLan = async (
  host: Host,
  sid: Sid,
  network: OnSiteNetwork,
  savesRecord = false,
): Promise<WanLanConfig> => {
  const document = await readPorts(host, sid, 'utils.invalidThisOperateNowTip2');
  const lanInfo = document.lan?.[0];
  if (lanInfo) await keepOnRecord(network, { lanInfo }, savesRecord);
  return document;
};

/** Replaces the first WAN line of any device, whose Wi-Fi settings stay as they are. */
export const kestroSetWanDevice = async (
  host: Host,
  network: OnSiteNetwork,
  settings: WanSettings,
  savesRecord = false,
): Promise<WanResult> => {
  const sid = network.kestroUserToken;
  const document = stampFor(network, await kestroGetWanUrl(host, sid, network));
  const line = lineOf(settings);
  await writePorts(host, sid, { ...document, wan: withFirst(document.wan, line) });
  await keepOnRecord(network, { wanInfo: line }, savesRecord);
  return { code: 0, isSignleAp: false, isSetWireless: false };
};

/** Replaces the first of the device's LAN entries. */
export const kestroSetLan = async (
  host: Host,
  sid: Sid,
  network: OnSiteNetwork,
  entry: LanEntry,
  savesRecord = false,
) => {
  const document = stampFor(network, await kestroGetLan(host, sid, network));
  await writePorts(host, sid, { ...document, lan: withFirst(document.lan, { ...entry }) });
  await keepOnRecord(network, { lanInfo: { ...entry } }, savesRecord);
  return true;
};

/** Replaces the given lists on the network's main device. Returns the device's reply. */
export const kestroSetWanAndLan = async (
  network: OnSiteNetwork,
  lists: { wan?: WanLine[]; lan?: LanEntry[] },
  savesRecord = false,
) => {
  const document = stampFor(network, await kestroGetWan(network));
  const { wan = document.wan ?? [], lan = document.lan ?? [] } = lists;
  const counts = { wanNum: `${wan.length}`, lanNum: `${lan.length}` };
  const reply = await writeWanAndLan(network.kestroUserToken, { ...document, wan, lan, ...counts });
  await keepOnRecord(network, { wanInfo: wan }, savesRecord);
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
    throw withMessage(I18n.t('utils.invalidThisOperateNowTip2'), error);
  }
};

/** Lets the clients of every SSID be bridged ("bridge") or routed ("nat"). */
export const kestroSetWirelessFowardType = async (network: OnSiteNetwork, fowardType: string) => {
  const document = stamp(await kestroGetWireless(network));
  setFowardType(document, fowardType);
  await kestroSetWirelessUrl(network.mainDeviceUrl, network.kestroUserToken, document, 'utils.invalidOperateNowTip');
  await keepOnRecord(network, idToKeep(document), true);
  return true;
};
