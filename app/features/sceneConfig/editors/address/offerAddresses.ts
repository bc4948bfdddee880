import { ask } from '#/components/overlay/ask';
import { I18n } from '#/core/text/I18n';

/** Asks whether a business takes over the addresses that its new VLAN already has. */
export const offerAddresses = (vlan: string, onAnswer: (isAccepted: boolean) => void) =>
  ask({
    title: I18n.t('NetSceneSmart.takeAddresses'),
    message: I18n.t('NetSceneSmart.hasSameDhcp', { vlan }),
    buttons: [
      { text: I18n.t('NetSceneSmart.keepMine'), style: 'cancel', onPress: () => onAnswer(false) },
      { text: I18n.t('NetSceneSmart.takeThem'), onPress: () => onAnswer(true) },
    ],
    cancelable: false,
  });
