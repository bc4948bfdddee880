import { ask } from '#/components/overlay/ask';
import { I18n } from '#/core/text/I18n';

/** Asks whoever has chosen a VLAN that has addresses already whether he takes these. */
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
