import { I18n } from '#/core/text/I18n';

export const notLoaded = () => `${I18n.t('common.failed')}, ${I18n.t('common.waitForAMoment')}`;
