import { I18n } from '#/core/text/I18n';
import { learnWifis } from '#/model/onSite/learnWifis';
import { whyNotOnWifi } from '#/model/onSite/whyNotOnWifi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ask } from '../overlay/ask';
import { mayUseWifi } from './mayUseWifi';

/**
 * Returns whether the phone is on a Wi-Fi of the network, as it must be to reach its devices on site. If not, tells the
 * user which one to join. Asks him for the right to read the phone's Wi-Fi if that is missing. Also returns true if the
 * network's Wi-Fis aren't known. `isHere`: whether the user still waits. If not, returns false and tells him nothing.
 */
export const onNetworkWifi = async (network: NetworkRecord, isHere = () => true): Promise<boolean> => {
  if (await whyNotOnWifi(network)) {
    // Without the user's permission, phones don't name their Wi-Fi.
    if (!(await mayUseWifi())) return false;
    await learnWifis(network);
  }
  const message = await whyNotOnWifi(network);
  if (!isHere()) return false;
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
