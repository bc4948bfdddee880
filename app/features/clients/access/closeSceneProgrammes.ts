import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';

/** Without a rule in the whole network the scene programme that guards clients isn't open any more. */
export const closeSceneProgrammes = () => {
  const rows = store.getState().internet.smartSceneArray as { isChecked?: boolean; isOpen?: boolean }[];
  if (!rows.some(({ isChecked, isOpen }) => isChecked && isOpen)) return;
  store.dispatch(appActions.setSmartSceneArray(rows.map((row) => (row.isChecked ? { ...row, isOpen: false } : row))));
};
