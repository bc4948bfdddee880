import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkSsid, checkWifiPassword } from '#/model/validators';
import { nbGetMgrWireless, nbSetMgrWireless } from '#/services/device/bridges/bridgeDocuments';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import { readCurrentSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';
import type { BridgePlace } from '../access/BridgeAccess';
import { demandChange } from '../access/belonging';
import { accessOf } from '../access/bridgeSession';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from './writeOverLink';

type Ask = ReturnType<typeof useBridge>;

/** The Wi-Fi that all bridges of a network share for being managed. */
export type MgrWifi = {
  isOpenWifi: boolean;
  ssidName: string;
  /** Empty: everybody may join. */
  password: string;
  isHideWifi: boolean;
};

/** The project has other devices, whose Wi-Fis a write would all give the same name and password. */
export class SeveralWifis extends Error {}

/** Throws `SeveralWifis` if the project has more than one. */
export const readMgrWifi = async (ask: Ask): Promise<MgrWifi> => {
  const { ssidList = [] } = await ask((weburl, sid) => nbGetMgrWireless(weburl, sid, true));
  const names = [...new Set(ssidList.map(({ ssidName }) => ssidName))];
  if (names.length > 1) throw new SeveralWifis(I18n.t('netBridgeMng.severalWifis', { names: listed(names) }));
  const { enable, ssidName, password = '', ishidden }: Ssid = ssidList[0] ?? { ssidName: '' };
  return { isOpenWifi: `${enable}` === 'true', ssidName, password, isHideWifi: `${ishidden}` === 'true' };
};

/**
 * Returns what the user has to agree to before the Wi-Fi is changed: unless the phone knows that the project has only bridges,
 * the Wi-Fi may be its customers'.
 */
export const riskOfWifi = (network: NetworkRecord, { ssidName: name }: MgrWifi): string | undefined => {
  const { isBridgeProject, isAppCreate, productTypeCountList } = network;
  const isKnown = isBridgeProject && (isAppCreate || !!productTypeCountList?.length);
  return isKnown || !name ? undefined : I18n.t('netBridgeMng.wifiOfAllDevices', { name });
};

/** Bridges keep what they knew of a Wi-Fi that is off. */
export const isSameWifi = (one: MgrWifi, other: MgrWifi) =>
  one.isOpenWifi || other.isOpenWifi ? JSON.stringify(one) === JSON.stringify(other) : true;

export const mgrWifiFaults = ({ isOpenWifi, ssidName, password }: MgrWifi) => ({
  ssidName: isOpenWifi && !checkSsid(ssidName) ? I18n.t('common.wifiNameFormat') : undefined,
  password: isOpenWifi && password && !checkWifiPassword(password) ? I18n.t('customizeScene.wifiPwdFormat') : undefined,
});

/** Where there are more devices than bridges, the Wi-Fis of the network are theirs. */
const keepWifis = async (network: NetworkRecord, ssidList: NetworkRecord['ssidList']) => {
  if (network.isBridgeProject) await keepOnRecord(network, { ssidList }, true);
};

/** The phone goes over to the own Wi-Fi of the bridge that it speaks to, which no setting takes away. */
const leaveSharedWifi = async (place: BridgePlace) => {
  const mac = accessOf(place).sysinfo?.sys_mac;
  if (mac) await wifiFindAndConnect(getWifiName(mac), '');
};

/** What was changed goes over what is set by now. The phone may be on this Wi-Fi: then it is brought to another one before. */
export const saveMgrWifi = async (ask: Ask, place: BridgePlace, changes: Partial<MgrWifi>): Promise<void> => {
  await demandChange(place);
  const { network, fromNimbo } = place;
  const before = await readMgrWifi(ask);
  const wanted = { ...before, ...changes };
  const { isOpenWifi, ssidName, password, isHideWifi } = wanted;
  if (!isSameWifi(before, wanted)) {
    if (!fromNimbo && (await readCurrentSsid()) === before.ssidName) await leaveSharedWifi(place);
    // Should the phone be on it after all, or nobody learn how it went, it is still at its bridges.
    if (isOpenWifi) await keepWifis(network, [...(network.ssidList ?? []), { ssidName }]);
    const hidden = isHideWifi ? 1 : 0;
    await writeOverLink(
      () => ask((weburl, sid) => nbSetMgrWireless(weburl, sid, isOpenWifi, ssidName, password, hidden, true)),
      async () => isSameWifi(await readMgrWifi(ask), wanted),
    );
  }
  const others = (network.ssidList ?? []).filter(
    (one) => one.ssidName !== before.ssidName && one.ssidName !== ssidName,
  );
  await keepWifis(network, [...others, ...(isOpenWifi ? [{ ssidName }] : [])]);
};
