import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';
import { mainUpgradeOf, openLocalUpgrade } from '#/features/upgrade';
import type { NewDevices } from '#/model/create/types';

/**
 * Explains a switch that was noticed but that the main device doesn't list: it appears once the network is set up. With
 * newer firmware, a gateway lists the switch at once: if the phone has that, offers to install it. `ssidName`: the
 * devices' Wi-Fi; undefined if the phone is elsewhere.
 */
export const explainHiddenSwitch = async ({ network, kestroSid }: NewDevices, ssidName?: string): Promise<void> => {
  const t = I18n.t;
  const targetVersion = await mainUpgradeOf(network);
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
