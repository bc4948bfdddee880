import { toast } from '#/core/helpers/toast';
import { navigateByName } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Opens a screen of another area, or says that it isn't there yet. `name`: what the user pressed. */
export const goTo = (name: string, routeName: string, params?: object): void => {
  if (!navigateByName(routeName, params)) toast.showCenterTips(I18n.t('userCenterIntl.notYet', { name }));
};
