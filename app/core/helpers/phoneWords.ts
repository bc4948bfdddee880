import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { platformName } from '#/platform/phone';

/**
 * Adds the likely reason to a text that says that no device answers: an iPhone's user has to allow it, and on Android a
 * VPN often prevents it. Neither phone reports that.
 */
export const addNoAnswerHint = (text: string): string =>
  sentences(text, I18n.t(platformName === 'ios' ? 'common.iosLocalNetwork' : 'common.besideVpn'));

/**
 * Adds to a text about changing the Wi-Fi how to do that on an iPhone: applications open only their own settings there.
 */
export const addWifiHint = (text: string): string =>
  platformName === 'ios' ? sentences(text, I18n.t('components.joinWifiIos')) : text;
