import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Programme = {
  key: string;
  /** The network that it belongs to. */
  lnid?: string;
  isOpen?: boolean;
  hasConfigured?: boolean;
  /** "Set it up" was pressed: the switches still have to be turned on. */
  isOpenAllLoop?: boolean;
  subList?: Programme[];
};

const { key: loopPreventionKey } = sceneProgramKeyList.loopPrevention;

const programmes = () => store.getState().internet.smartSceneArray as Programme[];

/**
 * Shows on the network's page whether loop prevention is on, also at the group that contains it. Does nothing if the
 * user has opened another network meanwhile.
 */
export const showInScene = ({ lnid }: NetworkRecord, isOpen: boolean) => {
  if (programmes()[0]?.lnid !== lnid) return;
  const update = (programme: Programme): Programme => {
    if (programme.key === loopPreventionKey) return { ...programme, isOpen, hasConfigured: isOpen };
    if (!programme.subList?.some(({ key }) => key === loopPreventionKey)) return programme;
    const subList = programme.subList.map(update);
    return {
      ...programme,
      subList,
      isOpen: subList.some((member) => member.isOpen),
      hasConfigured: subList.some((member) => member.hasConfigured),
    };
  };
  store.dispatch(appActions.setSmartSceneArray(programmes().map(update)));
};

/** Returns whether "Set it up" was pressed for loop prevention, and forgets it. */
export const takeSetUp = (): boolean => {
  const wasPressed = ({ isOpenAllLoop, subList }: Programme): boolean => !!isOpenAllLoop || !!subList?.some(wasPressed);
  if (!programmes().some(wasPressed)) return false;
  const forget = ({ isOpenAllLoop, ...programme }: Programme): Programme => ({
    ...programme,
    subList: programme.subList?.map(forget),
  });
  store.dispatch(appActions.setSmartSceneArray(programmes().map(forget)));
  return true;
};
