import { ask } from '#/components/overlay/ask';
import { I18n } from '#/core/text/I18n';

/** Asks whether a business takes the addresses that its new VLAN already has. */
export const offerAddresses = (vlan: string, answer: (isTaking: boolean) => void) =>
  ask({
    title: I18n.t('NetSceneSmart.takeAddresses'),
    message: I18n.t('NetSceneSmart.hasSameDhcp', { vlan }),
    buttons: [
      { text: I18n.t('NetSceneSmart.keepMine'), style: 'cancel', onPress: () => answer(false) },
      { text: I18n.t('NetSceneSmart.takeThem'), onPress: () => answer(true) },
    ],
    cancelable: false,
  });
