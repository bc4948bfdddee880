import { mayUseWifi } from '#/components/network/mayUseWifi';
import { ask } from '#/components/overlay/ask';
import { Canceled } from '#/core/changes/Canceled';
import { toWifi } from '#/core/helpers/phoneWords';
import { I18n } from '#/core/text/I18n';
import { checkWifiConnect, switchWifiAndReadSsid } from '#/services/device/phoneWifi';
import type { BridgePlace } from './BridgeAccess';

/** Says why the bridges are out of reach. Fails with `Canceled` unless the user is ready to choose another Wi-Fi. */
const offerToConnect = (message: string) =>
  new Promise<void>((resolve, reject) => {
    ask({
      title: I18n.t('netBridgeMng.joinBridgeTitle'),
      message: toWifi(message),
      cancelable: false,
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel', onPress: () => reject(new Canceled()) },
        { text: I18n.t('createNet2.goForConnect'), onPress: () => resolve() },
      ],
    });
  });

/** Lets the user choose a Wi-Fi. Phones tell which it is only to those who may know where they are. */
export const chooseWifi = async () => {
  if (!(await mayUseWifi())) throw new Canceled();
  return switchWifiAndReadSsid();
};

/** Lets the user choose a Wi-Fi until the phone is on one that `check` has nothing against. */
export const joinAnother = async (message: string, check: () => Promise<string>, mayAsk: () => boolean) => {
  for (let fault = message; fault; ) {
    if (!mayAsk()) throw new Error(fault);
    await offerToConnect(fault);
    fault = (await chooseWifi()) ? await check() : I18n.t('netBridgeMng.managedOfBridge');
  }
};

/**
 * Why the phone doesn't reach the network's bridges; empty when it is on one of their Wi-Fis. That on which one has answered
 * counts as well: where there are more devices than bridges, the network's Wi-Fis are theirs.
 */
export const bridgeWifiFault = async ({ network: { ssidList }, deviceInfo: { wifiName } }: BridgePlace) => {
  const answered = wifiName ? [{ ssidName: wifiName }] : [];
  const { success, msg } = await checkWifiConnect([...(ssidList ?? []), ...answered], wifiName);
  return success ? '' : msg || I18n.t('netBridgeMng.connectRightBridgeReleaseWifi');
};
