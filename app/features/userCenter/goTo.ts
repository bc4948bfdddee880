import { toast } from '#/core/helpers/toast';
import { navigate, navigationRef } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Whether this edition has a screen of this name. */
export const isThere = (routeName: string): boolean =>
  navigationRef.isReady() && !!navigationRef.getRootState()?.routeNames.includes(routeName);

/** Opens a screen of another area, or says that it isn't there yet. `name`: what the user pressed. */
export const goTo = (name: string, routeName: string, params?: object): void => {
  if (isThere(routeName)) navigate(routeName, params);
  else toast.showCenterTips(I18n.t('userCenterIntl.notYet', { name }));
};
