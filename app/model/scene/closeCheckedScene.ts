import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';

type Programme = {
  key?: string;
  isChecked?: boolean;
  isOpen?: boolean;
  hasConfigured?: boolean;
  subList?: Programme[] | null;
};

const closed = { isOpen: false, hasConfigured: false };

const close = (row: Programme): Programme => {
  if (!row.isChecked) return row;
  if (!row.subList?.length) return { ...row, ...closed };
  const subList = row.subList.map(close);
  const isLeft = subList.some(({ isOpen }) => isOpen);
  return { ...row, subList, isOpen: isLeft, hasConfigured: isLeft };
};

/**
 * Marks the selected programme as no longer in use; in a group, only its selected member. Call it only once the cloud
 * or the devices have confirmed that. `key`: does nothing if another programme is selected, since some screens can also
 * be opened from elsewhere.
 */
export const closeCheckedScene = (key?: string): void => {
  const rows = store.getState().internet.smartSceneArray as Programme[];
  const chosen = rows.find(({ isChecked }) => isChecked);
  const inUse = chosen?.subList?.length ? chosen.subList.find(({ isChecked }) => isChecked) : chosen;
  if (inUse?.isOpen && (!key || inUse.key === key)) store.dispatch(appActions.setSmartSceneArray(rows.map(close)));
};
