import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { accessOf, atBridge, type BridgePlace, useBridge } from '#/features/bridges';
import { findUpgradeOnce, isNeedUpgrade } from '#/features/upgrade';
import { nbGetWdsStatus } from '#/services/device/bridges/bridgeLists';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import type { SystemInfo } from '#/services/device/systemInfo';
import type { BridgeDevice } from './BridgeProject';
import { nbDbGetDevice, nbDbGetKestroPassword, nbDbUpdateDevice } from './nbDb';

type Bridge = Pick<BridgeDevice, 'mac'>;

/** What is done at a bridge, with its address and a session that is open there. */
export type Work<T> = (weburl: string, sid: string) => Promise<T>;
/** Has it done at one bridge, as `useOlderBridge` gives it. */
export type Ask = <T>(work: Work<T>) => Promise<T>;

/** All that is read of an older bridge. */
export const olderBridgeKey = ({ mac }: Bridge, ...more: string[]) => ['older bridge', mac, ...more];

/** By MAC: new passwords that were sent. Where the answer was lost, the next login finds out whether it is taken. */
const sentPasswords = new Map<string, string>();

export const noteSentPassword = ({ mac }: Bridge, sentPswd: string): void => {
  sentPasswords.set(mac, sentPswd);
  nbDbUpdateDevice(null, null, { mac, sentPswd });
};

/** An older bridge answers on its own Wi-Fi only, and for itself alone. */
const placeOf = ({ mac }: Bridge): BridgePlace => {
  const wifiName = getWifiName(mac);
  return {
    fromNimbo: false,
    network: {
      lnid: `older bridge ${mac}`,
      ssidList: [{ ssidName: wifiName }],
      kestroPassword: nbDbGetKestroPassword(null, null, mac),
      triedPassword: sentPasswords.get(mac) ?? nbDbGetDevice(null, null, mac)?.sentPswd,
      // Who has reset it never had the one of the factory: the phone gives it.
      formerPasswords: [DEVICE_FACTORY_PASSWORD],
    },
    deviceInfo: { weburl: settings.endpoints.kestro254, wifiName },
  };
};

/** What the bridge took last in this session of the application, also before it is in a project. */
const acceptedPassword = (bridge: Bridge): string | undefined => accessOf(placeOf(bridge)).kestroPsd;

const keepPassword = (bridge: Bridge) => {
  const pswd = acceptedPassword(bridge);
  if (pswd && pswd !== nbDbGetKestroPassword(null, null, bridge.mac)) nbDbUpdateDevice(null, null, { ...bridge, pswd });
};

/** The bridge was given another password. The session that is open may go on, and the next one begins with this. */
export const keepNewPassword = (bridge: Bridge, pswd: string): void => {
  Object.assign(accessOf(placeOf(bridge)), { kestroPsd: pswd });
  nbDbUpdateDevice(null, null, { ...bridge, pswd });
};

/** The session that the work gets was opened with a password: the next login begins with that one. */
const keeping =
  <T>(bridge: Bridge, work: Work<T>) =>
  (weburl: string, sid: string) => {
    keepPassword(bridge);
    return work(weburl, sid);
  };

/** Asks an older bridge, or changes it. Sees to the Wi-Fi and the login. */
export const atOlderBridge = <T>(bridge: Bridge, work: Work<T>): Promise<T> =>
  atBridge(placeOf(bridge), keeping(bridge, work));

/**
 * The same for screens:
 *
 *     const ask = useOlderBridge(bridge);
 *     const read = useRead(olderBridgeKey(bridge), () => ask((weburl, sid) => nbGetSysinfo(weburl, sid, true)));
 *
 * Who neither joins the Wi-Fi nor signs in leaves the screen, unless it `stays`.
 */
export const useOlderBridge = (bridge: Bridge, stays = false): Ask => {
  const ask = useBridge(placeOf(bridge), stays);
  return (work) => ask(keeping(bridge, work));
};

/** "AP" or "CPE"; a text that says so when the bridge doesn't know. */
export const getNetBrideRole = async (weburl: string, sid: string): Promise<string> => {
  const role = (await nbGetWdsStatus(weburl, sid, true))?.role;
  return typeof role === 'string' && role ? role.toUpperCase() : I18n.t('common.unknow');
};

/** Newer firmware that is on the phone: on the Wi-Fi of a bridge there is no Internet to fetch it from. */
export const heldFirmware = async ({ product_class, hardware_version, software_version }: SystemInfo) => {
  const { target } = await isNeedUpgrade(product_class ?? '', hardware_version, software_version);
  return target?.existFirmwareFile ? target : undefined;
};

/** Newer firmware for a bridge as it was last seen, also where the phone has yet to fetch it. */
export const newerFirmware = async ({ deviceType = '', hardVersion, softVersion }: BridgeDevice) =>
  (await findUpgradeOnce(deviceType, hardVersion, softVersion)).target;
