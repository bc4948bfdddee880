import { I18n } from '#/core/text/I18n';

/** The steps of the wizard. If the devices join an existing network, it has its Wi-Fi already. */
export const wizardSteps = (hasLines = false, needsWifi = true): string[] => [
  I18n.t('createNet3.projectConfig'),
  ...(hasLines ? [I18n.t('createNet3.internetConfig')] : []),
  ...(needsWifi ? [I18n.t('createNet3.wifiConfig')] : []),
];
