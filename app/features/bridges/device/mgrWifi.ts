import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkSsid, checkWifiPassword } from '#/model/validators';
import { nbGetMgrWireless, nbSetMgrWireless } from '#/services/device/bridges/bridgeDocuments';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import { readCurrentSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';
import type { BridgeTarget } from '../access/BridgeAccess';
import { demandChange } from '../access/belonging';
import { accessOf } from '../access/bridgeSession';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from './writeOverLink';

type BridgeRunner = ReturnType<typeof useBridge>;

/** The Wi-Fi over which all bridges of a network are managed. */
export type MgrWifi = {
  isOpenWifi: boolean;
  ssidName: string;
  /** Empty: everybody may join. */
  password: string;
  isHideWifi: boolean;
};

/** The project has several Wi-Fis. A write would give them all the same name and password. */
export class SeveralWifis extends Error {}

/** Throws `SeveralWifis` if the project has more than one. */
export const readMgrWifi = async (runAtBridge: BridgeRunner): Promise<MgrWifi> => {
  const { ssidList = [] } = await runAtBridge((weburl, sid) => nbGetMgrWireless(weburl, sid, true));
  const names = [...new Set(ssidList.map(({ ssidName }) => ssidName))];
  if (names.length > 1) throw new SeveralWifis(I18n.t('netBridgeMng.severalWifis', { names: listed(names) }));
  const { enable, ssidName, password = '', ishidden }: Ssid = ssidList[0] ?? { ssidName: '' };
  return { isOpenWifi: `${enable}` === 'true', ssidName, password, isHideWifi: `${ishidden}` === 'true' };
};

/**
 * Returns what the user has to agree to before the Wi-Fi is changed: unless the phone knows that the project has only
 * bridges, the Wi-Fi may be its customers'.
 */
export const riskOfWifi = (network: NetworkRecord, { ssidName: name }: MgrWifi): string | undefined => {
  const { isBridgeProject, isAppCreate, productTypeCountList } = network;
  const hasOnlyBridges = isBridgeProject && (isAppCreate || !!productTypeCountList?.length);
  return hasOnlyBridges || !name ? undefined : I18n.t('netBridgeMng.wifiOfAllDevices', { name });
};

/** Bridges keep name and password of a Wi-Fi that is off. */
export const isSameWifi = (wifi: MgrWifi, otherWifi: MgrWifi) =>
  wifi.isOpenWifi || otherWifi.isOpenWifi ? JSON.stringify(wifi) === JSON.stringify(otherWifi) : true;

export const mgrWifiFaults = ({ isOpenWifi, ssidName, password }: MgrWifi) => ({
  ssidName: isOpenWifi && !checkSsid(ssidName) ? I18n.t('common.wifiNameFormat') : undefined,
  password: isOpenWifi && password && !checkWifiPassword(password) ? I18n.t('customizeScene.wifiPwdFormat') : undefined,
});

/** Stores the Wi-Fis of the bridges. In projects with other devices, `ssidList` is theirs. */
const keepWifis = async (network: NetworkRecord, ssidList: NetworkRecord['ssidList']) => {
  if (network.isBridgeProject) await keepOnRecord(network, { ssidList }, true);
};

/** Moves the phone to the connected bridge's own Wi-Fi, which can't be switched off. */
const leaveSharedWifi = async (target: BridgeTarget) => {
  const mac = accessOf(target).sysinfo?.sys_mac;
  if (mac) await wifiFindAndConnect(getWifiName(mac), '');
};

/**
 * Changes the Wi-Fi over which phones manage the wireless bridges. If the phone is on this Wi-Fi, first moves it to the
 * bridge's own one. Also stores the new name on the phone, which recognises the network by it.
 */
export const saveMgrWifi = async (
  runAtBridge: BridgeRunner,
  target: BridgeTarget,
  changes: Partial<MgrWifi>,
): Promise<void> => {
  await demandChange(target);
  const { network, fromNimbo } = target;
  const currentWifi = await readMgrWifi(runAtBridge);
  const newWifi = { ...currentWifi, ...changes };
  const { isOpenWifi, ssidName, password, isHideWifi } = newWifi;
  if (!isSameWifi(currentWifi, newWifi)) {
    if (!fromNimbo && (await readCurrentSsid()) === currentWifi.ssidName) await leaveSharedWifi(target);
    // Stored before the write: the phone may end up on this Wi-Fi, or never get an answer.
    if (isOpenWifi) await keepWifis(network, [...(network.ssidList ?? []), { ssidName }]);
    const hidden = isHideWifi ? 1 : 0;
    await writeOverLink(
      () => runAtBridge((weburl, sid) => nbSetMgrWireless(weburl, sid, isOpenWifi, ssidName, password, hidden, true)),
      async () => isSameWifi(await readMgrWifi(runAtBridge), newWifi),
    );
  }
  // Forget the old name.
  const otherSsids = (network.ssidList ?? []).filter(
    (ssid) => ssid.ssidName !== currentWifi.ssidName && ssid.ssidName !== ssidName,
  );
  await keepWifis(network, [...otherSsids, ...(isOpenWifi ? [{ ssidName }] : [])]);
};
