/*
 * Opens the name prompt, prefilled with the present name, and passes the confirmed text to
 * `onConfirm`.
 */
import { askName } from '#/components/overlay/askName';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

/** Asks for the user's name in his company. */
export const askStaffName = (name: string, onConfirm: (name: string) => void) =>
  askName({
    title: I18n.t('staffCompany.staffNameTips'),
    id: `staff ${store.getState().app.nimboAuth?.account}`,
    name,
    // Gives no message for 1 to 64 characters; 65, or none, give the limit's text.
    check: (text) => (text && text.length <= 64 ? '' : I18n.t('staffCompany.nameLimit')),
    onConfirm,
  });
