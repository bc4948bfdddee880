import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { ask } from '../overlay/ask';

/**
 * Whether the phone is on a Wi-Fi of the network, without which its devices are out of reach on site. Says itself which
 * one to join. True also for a network whose Wi-Fis are not known.
 */
export const onNetworkWifi = async ({ ssidList, mainSsid }: NetworkRecord): Promise<boolean> => {
  if (!mainSsid || !ssidList) return true;
  const { success, msg } = await checkWifiConnect(ssidList, mainSsid);
  if (!success) {
    ask({
      title: I18n.t('common.notice'),
      message: msg,
      buttons: [{ text: I18n.t('common.gotit') }],
      cancelable: false,
    });
  }
  return success;
};
