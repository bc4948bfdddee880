import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkSsid, checkWifiPassword } from '#/model/validators';
import { isSilent } from '#/services/device/bridges/bridgeCall';
import { nbGetMgrWireless, nbSetMgrWireless } from '#/services/device/bridges/bridgeDocuments';
import { readCurrentSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import type { Ssid } from '#/services/device/wireless';
import type { BridgePlace } from '../access/BridgeAccess';
import type { useBridge } from '../access/useBridge';

type Ask = ReturnType<typeof useBridge>;

/** The Wi-Fi that all bridges of a network share for being managed. */
export type MgrWifi = {
  isOpenWifi: boolean;
  ssidName: string;
  /** Empty: everybody may join. */
  password: string;
  isHideWifi: boolean;
};

export const readMgrWifi = async (ask: Ask): Promise<MgrWifi> => {
  const { ssidList } = await ask((weburl, sid) => nbGetMgrWireless(weburl, sid, true));
  const { enable, ssidName, password = '', ishidden }: Ssid = ssidList?.[0] ?? { ssidName: '' };
  return { isOpenWifi: `${enable}` === 'true', ssidName, password, isHideWifi: `${ishidden}` === 'true' };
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

/** The phone goes over to the Wi-Fi of a single bridge, which no setting takes away. */
const leaveSharedWifi = async ({ ssidList = [] }: NetworkRecord) => {
  for (const { ssidName } of ssidList.filter(({ ssidName }) => ssidName.startsWith('@Tolvar-b'))) {
    if ((await wifiFindAndConnect(ssidName, '')) === 0) return;
  }
};

/** Changes the Wi-Fi of all bridges. The phone may be on it: then it is brought to another one before. */
export const saveMgrWifi = async (ask: Ask, { network, fromNimbo }: BridgePlace, wanted: MgrWifi): Promise<void> => {
  const before = await readMgrWifi(ask);
  const { isOpenWifi, ssidName, password, isHideWifi } = wanted;
  if (!isSameWifi(before, wanted)) {
    if (!fromNimbo && (await readCurrentSsid()) === before.ssidName) await leaveSharedWifi(network);
    // Should the phone be on it after all, it is still at its bridges.
    const known = network.ssidList ?? [];
    if (isOpenWifi) await keepWifis(network, [...known, { ssidName }]);
    try {
      await ask((weburl, sid) =>
        nbSetMgrWireless(weburl, sid, isOpenWifi, ssidName, password, isHideWifi ? 1 : 0, true),
      );
    } catch (error) {
      const isTaken = isSilent(error) && isSameWifi(await readMgrWifi(ask), wanted);
      if (!isTaken) {
        await keepWifis(network, known);
        throw error;
      }
    }
  }
  const others = (network.ssidList ?? []).filter(
    (one) => one.ssidName !== before.ssidName && one.ssidName !== ssidName,
  );
  await keepWifis(network, [...others, ...(isOpenWifi ? [{ ssidName }] : [])]);
};
