import { ask } from '#/components/overlay/ask';
import { Urls } from '#/core/constants/Urls';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { zarSupportInfo } from '#/features/wireless';
import { upgradeNetwork } from './networkActions';
import type { Toolbox } from './Toolbox';

const NEEDS_UPGRADE_CODE = 12107;

const openGuide = () => navigate('OvraViewCommon', { url: `${Urls.nimboWeb}/wiki/20210420/101.html` });

/**
 * Opens the page that optimises the network's Wi-Fi by itself. Asks before if it leaves some access points out. If the
 * network can't be optimised, says why and offers help.
 */
export const openAutoTune = (toolbox: Toolbox) => {
  const { network, fromNimbo, run } = toolbox;
  const open = () => navigate('ZarMainPage', { network, fromNimbo });
  run(async () => {
    const support = await zarSupportInfo(network, fromNimbo);
    trackEvent(eventRecords.evClickZarIcon, support, { network, fromNimbo });
    const { isSupport, code, msg, hasUpgradeDev, hasUnsupportDev } = support;
    const guide = { text: I18n.t('ZarMainPage.lookGuide'), onPress: openGuide };
    const cancel = { text: I18n.t('common.cancel'), style: 'cancel' as const };
    const explain = (...buttons: Parameters<typeof ask>[0]['buttons']) =>
      void ask({ title: I18n.t('common.notice'), message: msg, buttons });
    return () => {
      if (hasUnsupportDev || hasUpgradeDev) {
        explain(guide, { text: I18n.t('ZarMainPage.keepGoing'), onPress: open });
      } else if (isSupport) {
        open();
      } else if (code === NEEDS_UPGRADE_CODE) {
        explain(cancel, { text: I18n.t('netRoaming.continueUpgroude'), onPress: () => upgradeNetwork(toolbox) });
      } else {
        explain(cancel, guide);
      }
    };
  });
};
