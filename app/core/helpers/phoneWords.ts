import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { platformName } from '#/platform/phone';

/**
 * `text` says that no device answers. An iPhone reaches none unless its user allows that, and Android often none beside a
 * VPN: neither tells.
 */
export const noAnswer = (text: string): string =>
  sentences(text, I18n.t(platformName === 'ios' ? 'common.iosLocalNetwork' : 'common.besideVpn'));

/** `text` sends the user to another Wi-Fi. An iPhone lets applications open their own settings only. */
export const toWifi = (text: string): string =>
  platformName === 'ios' ? sentences(text, I18n.t('components.joinWifiIos')) : text;
