import { I18n } from '#/core/text/I18n';

/** The steps from the devices found to a network with a Wi-Fi. */
export const wizardSteps = (hasLines = false): string[] => [
  I18n.t('createNet3.projectConfig'),
  ...(hasLines ? [I18n.t('createNet3.internetConfig')] : []),
  I18n.t('createNet3.wifiConfig'),
];
