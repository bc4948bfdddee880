import type { Host, Sid } from '#/services/device/deviceCommand';
import { stampFor } from '#/services/device/stamp';
import { lineOf, readPorts, type WanLanConfig, type WanSettings, writePorts } from '#/services/device/wanLan';
import { checkNeedSetWireless, kestroSetWanWireless } from '#/services/device/wireless';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';

/** Reads a device's ports. Keeps the first WAN line on the record of `network`, if given. */
export const kestroGetWanUrl = async (
  host: Host,
  sid: Sid,
  network?: OnSiteNetwork,
  savesRecord = false,
): Promise<WanLanConfig> => {
  const document = await readPorts(host, sid);
  const wanInfo = document.wan?.[0];
  if (network && wanInfo) await keepOnRecord(network, { wanInfo }, savesRecord);
  return document;
};

export const kestroGetWan = (network: OnSiteNetwork, savesRecord = false) =>
  kestroGetWanUrl(undefined, network.kestroUserToken, network, savesRecord);

export const withFirst = <T>(list: T[] | undefined, firstItem: T): T[] => [firstItem, ...(list ?? []).slice(1)];

export type WanResult = {
  code: number;
  /** The main device is a single access point that acts as the router. */
  isSignleAp: boolean;
  /** The Wi-Fi settings were written with the WAN line. */
  isSetWireless: boolean;
};

/**
 * Changes the first Internet line of the network's main device on site. If that changes how the device handles its
 * Wi-Fi, the Wi-Fi is written, too. `savesRecord`: also saves the network's record on the phone.
 */
export const kestroSetWan = async (
  network: OnSiteNetwork,
  settings: WanSettings,
  savesRecord = false,
): Promise<WanResult> => {
  const sid = network.kestroUserToken;
  const document = stampFor(network, await kestroGetWan(network));
  const oldProto = document.wan?.[0]?.proto;
  const line = lineOf(settings);
  if (settings.tag !== undefined) {
    line.tag = settings.tag;
    line.vlanid = settings.vlanid;
  }
  document.wan = withFirst(document.wan, line);

  const { isSignleAp, needSetWireless, wirelessConfig } = await checkNeedSetWireless(
    network,
    oldProto,
    settings.proto,
    document.configId,
  );
  if (needSetWireless) {
    await kestroSetWanWireless(network, document, wirelessConfig);
    await keepOnRecord(network, { fowardType: wirelessConfig.ssidList?.[0]?.fowardType }, savesRecord);
  } else {
    await writePorts(undefined, sid, document);
  }
  await keepOnRecord(network, { wanInfo: line }, savesRecord);
  return { code: 0, isSignleAp, isSetWireless: needSetWireless };
};
