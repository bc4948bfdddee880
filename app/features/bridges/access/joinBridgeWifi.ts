import { mayUseWifi } from '#/components/network/mayUseWifi';
import { ask } from '#/components/overlay/ask';
import { Canceled } from '#/core/changes/Canceled';
import { addWifiHint } from '#/core/helpers/phoneWords';
import { I18n } from '#/core/text/I18n';
import { checkWifiConnect, switchWifiAndReadSsid } from '#/services/device/phoneWifi';
import type { BridgeTarget } from './BridgeAccess';

/** Tells why the bridges are out of reach. Throws `Canceled` if the user doesn't want to choose another Wi-Fi. */
const offerToConnect = (message: string) =>
  new Promise<void>((resolve, reject) => {
    ask({
      title: I18n.t('netBridgeMng.joinBridgeTitle'),
      message: addWifiHint(message),
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel', onPress: () => reject(new Canceled()) },
        { text: I18n.t('createNet2.goForConnect'), onPress: () => resolve() },
      ],
    });
  });

/** Lets the user choose a Wi-Fi and returns its name, which phones tell only with the location permission. */
export const chooseWifi = async () => {
  if (!(await mayUseWifi())) throw new Canceled();
  return switchWifiAndReadSsid();
};

/** Lets the user choose a Wi-Fi until `check` accepts the phone's current one. */
export const joinAnother = async (message: string, check: () => Promise<string>, mayAsk: () => boolean) => {
  for (let fault = message; fault; ) {
    if (!mayAsk()) throw new Error(fault);
    await offerToConnect(fault);
    fault = (await chooseWifi()) ? await check() : I18n.t('netBridgeMng.managedOfBridge');
  }
};

/**
 * Returns why the phone can't reach the network's bridges, or an empty text if it is on one of their Wi-Fis. A Wi-Fi on
 * which a bridge has answered counts, too: in projects with other devices, `ssidList` holds only theirs.
 */
export const bridgeWifiFault = async ({ network: { ssidList }, deviceInfo: { wifiName } }: BridgeTarget) => {
  const answeredWifi = wifiName ? [{ ssidName: wifiName }] : [];
  const { success, msg } = await checkWifiConnect([...(ssidList ?? []), ...answeredWifi], wifiName);
  return success ? '' : msg || I18n.t('netBridgeMng.connectRightBridgeReleaseWifi');
};
