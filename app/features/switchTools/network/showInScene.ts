import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';

type Programme = { key: string; isOpen?: boolean; hasConfigured?: boolean; subList?: Programme[] };

const { key } = sceneProgramKeyList.loopPrevention;

/** Has the network's page show loop prevention as open or closed, and the group that it stands in. */
export const showInScene = (isOpen: boolean) => {
  const follow = (row: Programme): Programme => {
    if (row.key === key) return { ...row, isOpen, hasConfigured: isOpen };
    if (!row.subList?.some((sub) => sub.key === key)) return row;
    const subList = row.subList.map(follow);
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
