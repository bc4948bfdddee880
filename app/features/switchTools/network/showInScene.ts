import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';

type Programme = { key: string; isChecked?: boolean; isOpen?: boolean; hasConfigured?: boolean; subList?: Programme[] };

/** Has the network's page show the chosen programme, or the chosen part of the one with this key, as open or closed. */
export const showInScene = (isOpen: boolean, key?: string) => {
  const state = { isOpen, hasConfigured: isOpen };
  const follow = (row: Programme): Programme => {
    if (key ? row.key !== key : !row.isChecked) return row;
    if (!row.subList?.length) return { ...row, ...state };
    const subList = row.subList.map((sub) => (sub.isChecked ? { ...sub, ...state } : sub));
    return {
      ...row,
      subList,
      isOpen: subList.some((sub) => sub.isOpen),
      hasConfigured: subList.some((sub) => sub.hasConfigured),
    };
  };
  const rows = store.getState().internet.smartSceneArray as Programme[];
  store.dispatch(appActions.setSmartSceneArray(rows.map(follow)));
};
