import { useSelector } from 'react-redux';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** A scene programme, or a group of them, as the store lists it. */
export type SceneProgramRow = {
  name: string;
  key: string;
  /** The cloud's scene type; absent for a network that never got a scene. */
  scene?: string;
  isChecked?: boolean;
  isOpen?: boolean;
  isSupport?: boolean;
  /** Of loop prevention: "Set it up" was pressed, so its card switches it on at all switches. */
  isOpenAllLoop?: boolean;
  params?: Record<string, unknown> | null;
  subList?: SceneProgramRow[];
  /** The network that it belongs to. */
  lnid?: string;
  /** The cloud didn't answer: there may be more. */
  isUnread?: boolean;
};

export const programsOf = (list: unknown[]) => list as SceneProgramRow[];

/** The programmes of this network; undefined while the store holds those of another one, or none yet. */
export const usePrograms = ({ lnid }: NetworkRecord): SceneProgramRow[] | undefined => {
  const rows = programsOf(useSelector(({ internet }: StoreState) => internet.smartSceneArray));
  return rows[0]?.lnid === lnid ? rows : undefined;
};

/**
 * Changes each row of the store's list. Does nothing if the list is another network's: the user may have opened that one
 * while a change was being saved.
 */
const changeRows = ({ lnid }: NetworkRecord, edit: (row: SceneProgramRow) => SceneProgramRow) => {
  const rows = programsOf(store.getState().internet.smartSceneArray);
  if (rows[0]?.lnid === lnid) store.dispatch(appActions.setSmartSceneArray(rows.map(edit)));
};

/** The programme that the page shows: within a group the chosen one of the group. */
export const chosenProgram = (programs: SceneProgramRow[]): SceneProgramRow | undefined => {
  const row = programs.find(({ isChecked }) => isChecked);
  return row?.subList?.length ? row.subList.find(({ isChecked }) => isChecked) : row;
};

/** Shows another programme. `level` "sub": one of a group. */
export const chooseProgram = (network: NetworkRecord, name: string, level?: 'sub') =>
  changeRows(network, (row) => {
    if (level !== 'sub') return { ...row, isChecked: row.name === name };
    // The other groups keep their choice for the next time.
    if (!row.subList?.some((sub) => sub.name === name)) return { ...row, isChecked: false };
    return { ...row, isChecked: true, subList: row.subList.map((sub) => ({ ...sub, isChecked: sub.name === name })) };
  });

/**
 * Marks a programme as in use or not: by default the chosen one, as in use. In a group, the chosen programme is marked
 * as in use in any case.
 */
export const updateApplyStatus = (
  network: NetworkRecord,
  { name, status }: { name?: string; status?: boolean | string } = {},
) =>
  changeRows(network, (row) => {
    if (name ? row.key !== name : !row.isChecked) return row;
    const subList = row.subList?.map((sub) => (sub.isChecked ? { ...sub, isOpen: true } : sub));
    const isOpen = !!subList?.length || status === undefined || `${status}` === 'true';
    return { ...row, ...(subList && { subList }), isOpen };
  });

/** Marks a programme as in use, and the group that contains it. `isOpenAllLoop`: a field of the programme. */
export const openProgram = (network: NetworkRecord, key: string, isOpenAllLoop?: boolean) =>
  changeRows(network, (row) => {
    const open = (program: SceneProgramRow) =>
      program.key === key ? { ...program, isOpen: true, isOpenAllLoop } : program;
    const subList = row.subList?.map(open);
    const isGroup = subList?.some((sub) => sub.key === key);
    return { ...open(row), ...(subList && { subList }), ...(isGroup && { isOpen: true }) };
  });
