import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { deviceUpgradeProcess } from './cloud/deviceUpgradeProcess';
import { findUpgradeOnce } from './local/firmwareCatalogue';
import { openLocalUpgrade } from './local/openLocalUpgrade';

/** Returns newer firmware for the network's main device, or undefined if the phone doesn't know any. */
export const mainUpgradeOf = async ({ masterList }: NetworkRecord) => {
  const { productClass = '', hardwareVersion, softwareVersion } = masterList?.[0] ?? {};
  return (await findUpgradeOnce(productClass, hardwareVersion, softwareVersion)).target;
};

/**
 * Offers newer firmware for a network's main device. Through the cloud (`fromNimbo`), opens the page for upgrades; on
 * site, asks in a dialog, since the phone itself then brings the firmware to the device. Does nothing once the user has
 * left the screen.
 */
export const offerUpgrade = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  topoType = network.topoType as string | undefined,
): Promise<unknown> => {
  if (fromNimbo) return deviceUpgradeProcess(undefined, network, true);
  // Access points alone get theirs from the cloud: the page says how.
  if (topoType === 'ap') return navigate('UpgradeLocalNote', { network });
  const isHere = rememberScreen();
  const targetVersion = await mainUpgradeOf(network);
  if (!isHere()) return;
  if (!targetVersion) return toast.showCenterTips(I18n.t('notice.noFirmwareHere'));
  return ask({
    title: I18n.t('devDetail.upgradeTitle'),
    message: I18n.t('netInfo.vuFirmwareUpgradeTip'),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      {
        text: I18n.t('devDetail.upgrade'),
        onPress: () => void openLocalUpgrade({ network, targetVersion, needGobackHome: true }),
      },
    ],
  });
};
