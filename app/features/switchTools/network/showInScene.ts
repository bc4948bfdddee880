import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';

type Programme = {
  key: string;
  isOpen?: boolean;
  hasConfigured?: boolean;
  /** "Set it up" was pressed: the switches still have to be turned on. */
  isOpenAllLoop?: boolean;
  subList?: Programme[];
};

const { key } = sceneProgramKeyList.loopPrevention;

const rows = () => store.getState().internet.smartSceneArray as Programme[];

/** Shows on the network's page whether loop prevention is on, also at the group that contains it. */
export const showInScene = (isOpen: boolean) => {
  const update = (row: Programme): Programme => {
    if (row.key === key) return { ...row, isOpen, hasConfigured: isOpen };
    if (!row.subList?.some((sub) => sub.key === key)) return row;
    const subList = row.subList.map(update);
    return {
      ...row,
      subList,
      isOpen: subList.some((sub) => sub.isOpen),
      hasConfigured: subList.some((sub) => sub.hasConfigured),
    };
  };
  store.dispatch(appActions.setSmartSceneArray(rows().map(update)));
};

/** Returns whether "Set it up" was pressed for loop prevention, and forgets it. */
export const takeSetUp = (): boolean => {
  const isAsked = (row: Programme): boolean => !!row.isOpenAllLoop || !!row.subList?.some(isAsked);
  if (!rows().some(isAsked)) return false;
  const forget = ({ isOpenAllLoop, ...row }: Programme): Programme => ({ ...row, subList: row.subList?.map(forget) });
  store.dispatch(appActions.setSmartSceneArray(rows().map(forget)));
  return true;
};
