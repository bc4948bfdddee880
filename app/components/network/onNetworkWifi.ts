import { I18n } from '#/core/text/I18n';
import { learnWifis } from '#/model/onSite/learnWifis';
import { whyNotOnWifi } from '#/model/onSite/whyNotOnWifi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ask } from '../overlay/ask';
import { mayUseWifi } from './mayUseWifi';

/**
 * Whether the phone is on a Wi-Fi of the network, without which its devices are out of reach on site. Says itself which
 * one to join. True also for a network whose Wi-Fis are not known.
 */
export const onNetworkWifi = async (network: NetworkRecord): Promise<boolean> => {
  if (await whyNotOnWifi(network)) {
    // Without the user's leave no phone names its Wi-Fi.
    if (!(await mayUseWifi())) return false;
    await learnWifis(network);
  }
  const message = await whyNotOnWifi(network);
  if (message) {
    ask({
      title: I18n.t('common.notice'),
      message,
      buttons: [{ text: I18n.t('common.gotit') }],
      cancelable: false,
    });
  }
  return !message;
};
