import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { mainUpgradeOf, openLocalUpgrade } from '#/features/upgrade';
import type { NewDevices } from '#/model/create/types';

/**
 * Explains a switch that was noticed, but that the main device can't list because its firmware is too old. If newer
 * firmware for a gateway is stored on the phone, offers to install it at once. Otherwise tells the user to set up the
 * network first, and then to upgrade the main device. `ssidName`: the devices' Wi-Fi; undefined if the phone is
 * elsewhere.
 */
export const explainHiddenSwitch = async ({ network, kestroSid }: NewDevices, ssidName?: string): Promise<void> => {
  const t = I18n.t;
  const isHere = rememberScreen();
  const targetVersion = await mainUpgradeOf(network);
  if (!isHere()) return;
  const isGateway = network.masterList?.[0]?.productClass.includes('VU');
  if (!ssidName || !isGateway || !targetVersion?.existFirmwareFile) {
    return tell('createNet2.alertTitle', t('createNet2.needConfigToCheckSW'), [{ text: t('common.gotit') }]);
  }
  const networkOnSite = { ...network, kestroUserToken: kestroSid, mainSsid: ssidName };
  ask({
    title: t('createNet2.alertTitle'),
    message: t('createNet2.confirmDeviceUpgrade'),
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      {
        text: t('devDetail.upgrade'),
        onPress: () => void openLocalUpgrade({ network: networkOnSite, targetVersion, isCreateNet: true }),
      },
    ],
  });
};
