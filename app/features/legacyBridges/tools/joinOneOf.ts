import { mayUseWifi } from '#/components/network/mayUseWifi';
import { ask } from '#/components/overlay/ask';
import { Canceled } from '#/core/changes/Canceled';
import { addWifiHint } from '#/core/helpers/phoneWords';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import { readCurrentSsid, switchWifiAndReadSsid } from '#/services/device/phoneWifi';

const MAX_NAMES = 6;

const offerToJoin = (wifis: string[]) =>
  new Promise<boolean>((resolve) => {
    const names = listed([...wifis.slice(0, MAX_NAMES), ...(wifis.length > MAX_NAMES ? ['…'] : [])]);
    ask({
      title: I18n.t('netBridgeMng.joinBridgeTitle'),
      message: addWifiHint(I18n.t('netBridgeMng.wifiMove', { names })),
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel', onPress: () => resolve(false) },
        { text: I18n.t('netBridgeMng.goLink'), onPress: () => resolve(true) },
      ],
    });
  });

/** Returns the bridge whose Wi-Fi the phone is on. If it is on none, asks the user to join one. */
export const joinOneOf = async <Bridge extends { mac: string }>(bridges: Bridge[]): Promise<Bridge> => {
  const bridgeWithWifi = (ssid: string) => bridges.find(({ mac }) => getWifiName(mac) === ssid);
  let joinedBridge = bridgeWithWifi(await readCurrentSsid());
  while (!joinedBridge) {
    const isAccepted = await offerToJoin(bridges.map(({ mac }) => getWifiName(mac)));
    if (!isAccepted || !(await mayUseWifi())) throw new Canceled();
    joinedBridge = bridgeWithWifi(await switchWifiAndReadSsid());
  }
  return joinedBridge;
};
