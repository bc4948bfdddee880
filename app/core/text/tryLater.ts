import { I18n } from './I18n';

/** For the user, where a device says no more than that it failed. */
export const tryLater = () => I18n.t('common.failedForNow');
