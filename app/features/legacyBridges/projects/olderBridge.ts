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

/** A request to a bridge: gets its address and an open session. */
export type BridgeRequest<T> = (weburl: string, sid: string) => Promise<T>;
/** The function that `useOlderBridge` returns: runs a request at one bridge. */
export type RunAtBridge = <T>(request: BridgeRequest<T>) => Promise<T>;

/** The key of all reads of an older bridge. */
export const olderBridgeKey = ({ mac }: Bridge, ...more: string[]) => ['older bridge', mac, ...more];

/** New passwords that were sent, by MAC. If no answer came, the next login shows whether the bridge took them. */
const sentPasswords = new Map<string, string>();

export const noteSentPassword = ({ mac }: Bridge, sentPswd: string): void => {
  sentPasswords.set(mac, sentPswd);
  nbDbUpdateDevice(null, null, { mac, sentPswd });
};

/** An older bridge answers on its own Wi-Fi only, and for itself alone. */
const targetOf = ({ mac }: Bridge): BridgePlace => {
  const wifiName = getWifiName(mac);
  return {
    fromNimbo: false,
    network: {
      lnid: `older bridge ${mac}`,
      ssidList: [{ ssidName: wifiName }],
      kestroPassword: nbDbGetKestroPassword(null, null, mac),
      triedPassword: sentPasswords.get(mac) ?? nbDbGetDevice(null, null, mac)?.sentPswd,
      // After a reset, the bridge has the factory password, which users aren't told.
      formerPasswords: [DEVICE_FACTORY_PASSWORD],
    },
    deviceInfo: { weburl: settings.endpoints.kestro254, wifiName },
  };
};

/** The last password that the bridge accepted since the application was started, even if it is in no project yet. */
const acceptedPassword = (bridge: Bridge): string | undefined => accessOf(targetOf(bridge)).kestroPsd;

const keepPassword = (bridge: Bridge) => {
  const pswd = acceptedPassword(bridge);
  if (pswd && pswd !== nbDbGetKestroPassword(null, null, bridge.mac)) nbDbUpdateDevice(null, null, { ...bridge, pswd });
};

/** Stores a new password for the next login. The open session may go on. */
export const keepNewPassword = (bridge: Bridge, pswd: string): void => {
  accessOf(targetOf(bridge)).kestroPsd = pswd;
  nbDbUpdateDevice(null, null, { ...bridge, pswd });
};

/** An open session proves its password, so it is stored for the next login. */
const withPasswordKept =
  <T>(bridge: Bridge, request: BridgeRequest<T>) =>
  (weburl: string, sid: string) => {
    keepPassword(bridge);
    return request(weburl, sid);
  };

/** Runs a request at an older bridge. Takes care of the Wi-Fi and the login. */
export const atOlderBridge = <T>(bridge: Bridge, request: BridgeRequest<T>): Promise<T> =>
  atBridge(targetOf(bridge), withPasswordKept(bridge, request));

/**
 * The same for screens:
 *
 *     const runAtBridge = useOlderBridge(bridge);
 *     const read = useRead(olderBridgeKey(bridge), () => runAtBridge((weburl, sid) => nbGetSysinfo(weburl, sid, true)));
 *
 * If the user cancels joining the Wi-Fi or signing in, the screen closes, except with `staysOnCancel`.
 */
export const useOlderBridge = (bridge: Bridge, options?: { staysOnCancel: boolean }): RunAtBridge => {
  const runAtBridge = useBridge(targetOf(bridge), options);
  return (request) => runAtBridge(withPasswordKept(bridge, request));
};

/** Returns "AP", "CPE", or a text for "unknown". */
export const getNetBrideRole = async (weburl: string, sid: string): Promise<string> => {
  const role = (await nbGetWdsStatus(weburl, sid, true))?.role;
  return typeof role === 'string' && role ? role.toUpperCase() : I18n.t('common.unknow');
};

/** Returns newer firmware that is on the phone already: a bridge's Wi-Fi has no Internet. */
export const heldFirmware = async ({ product_class, hardware_version, software_version }: SystemInfo) => {
  const { target } = await isNeedUpgrade(product_class ?? '', hardware_version, software_version);
  return target?.existFirmwareFile ? target : undefined;
};

/** Returns newer firmware for a bridge's last known version, even if the phone has yet to download it. */
export const newerFirmware = async ({ deviceType = '', hardVersion, softVersion }: BridgeDevice) =>
  (await findUpgradeOnce(deviceType, hardVersion, softVersion)).target;
