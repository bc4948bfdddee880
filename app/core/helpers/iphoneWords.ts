import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { platformName } from '#/platform/phone';

/** `text` says that no device answers. An iPhone reaches none unless its user allows that, and doesn't tell whether he does. */
export const noAnswer = (text: string): string =>
  platformName === 'ios' ? sentences(text, I18n.t('common.iosLocalNetwork')) : text;

/** `text` sends the user to another Wi-Fi. An iPhone lets applications open their own settings only. */
export const toWifi = (text: string): string =>
  platformName === 'ios' ? sentences(text, I18n.t('components.joinWifiIos')) : text;
