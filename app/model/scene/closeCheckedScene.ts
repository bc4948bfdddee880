import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';

type Programme = {
  key?: string;
  isChecked?: boolean;
  isOpen?: boolean;
  hasConfigured?: boolean;
  subList?: Programme[] | null;
};

/** Marks a selected programme as no longer in use. A group stays in use as long as one of its members is. */
const closeIfSelected = (row: Programme): Programme => {
  if (!row.isChecked) return row;
  if (!row.subList?.length) return { ...row, isOpen: false, hasConfigured: false };
  const subList = row.subList.map(closeIfSelected);
  const isInUse = subList.some(({ isOpen }) => isOpen);
  return { ...row, subList, isOpen: isInUse, hasConfigured: isInUse };
};

/**
 * Marks the selected programme as no longer in use; in a group, only its selected member. Call it only once the cloud
 * or the devices have confirmed that. `key`: does nothing if another programme is selected, since some screens can also
 * be opened from elsewhere.
 */
export const closeCheckedScene = (key?: string): void => {
  const rows = store.getState().internet.smartSceneArray as Programme[];
  const selectedRow = rows.find(({ isChecked }) => isChecked);
  const selectedMember = selectedRow?.subList?.find(({ isChecked }) => isChecked);
  const programme = selectedRow?.subList?.length ? selectedMember : selectedRow;
  const isMeant = !key || programme?.key === key;
  if (programme?.isOpen && isMeant) store.dispatch(appActions.setSmartSceneArray(rows.map(closeIfSelected)));
};
