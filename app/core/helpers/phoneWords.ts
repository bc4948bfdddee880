import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { platformName } from '#/platform/phone';

/**
 * Adds the likely reason to a text that says that no device answers. An iPhone reaches devices only if its user has allowed
 * that, and Android often none while a VPN is on. Neither reports it.
 */
export const noAnswer = (text: string): string =>
  sentences(text, I18n.t(platformName === 'ios' ? 'common.iosLocalNetwork' : 'common.besideVpn'));

/**
 * For a text that asks the user to change the Wi-Fi. On an iPhone, adds how to do that: applications there
 * can open only their own settings.
 */
export const toWifi = (text: string): string =>
  platformName === 'ios' ? sentences(text, I18n.t('components.joinWifiIos')) : text;
