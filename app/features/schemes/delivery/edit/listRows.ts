import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { useWrite } from '#/core/changes/useWrite';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { CloudResult, GroupId } from '#/services/cloud/cloudCall';
import {
  deleteDeliveryDeviceDetails,
  deleteDeliveryDeviceOverview,
  deleteDeliveryTeamInfo,
  deleteMonitorDev,
  getDeliveryDeviceDetails,
  getDeliveryDeviceOverview,
  getDeliveryTeamInfo,
  getMonitorDevList,
} from '../reportCalls';
import { type Editing, type Part, partKey, storePart } from './useEditing';

type Id = string | number;
type ListRow = { id?: Id };

export type List<T extends ListRow = ListRow> = {
  read: (groupId: GroupId) => Promise<CloudResult<{ list: T[] }>>;
  remove: (groupId: GroupId, id: Id) => Promise<CloudResult>;
};

/** The lists of a report. */
export const lists = {
  team: { read: getDeliveryTeamInfo, remove: deleteDeliveryTeamInfo },
  models: { read: getDeliveryDeviceOverview, remove: deleteDeliveryDeviceOverview },
  devices: { read: getDeliveryDeviceDetails, remove: deleteDeliveryDeviceDetails },
  cameras: { read: getMonitorDevList, remove: deleteMonitorDev },
};

export const readRows = async <T extends ListRow>({ network }: Editing, { read }: List<T>): Promise<T[]> =>
  (await atCloud(network, read)).list ?? [];

/** Returns whether a row has all values that were sent. */
export const holds = (row: object, sent: object): boolean =>
  Object.entries(sent).every(([name, value]) => `${row[name as keyof typeof row] ?? ''}` === `${value ?? ''}`);

/** Adds the row of one form, to which `progress` belongs. Another form can add the same row again. */
export const addRow = (
  progress: ChangeProgress,
  editing: Editing,
  list: List,
  row: object,
  add: () => Promise<CloudResult>,
): Promise<void> => {
  const { network } = editing;
  const settle = async () => {
    const others = (await readRows(editing, list)).map(({ id }) => id);
    const find = async () => (await readRows(editing, list)).find((one) => !others.includes(one.id) && holds(one, row));
    const takeBack = async () => {
      const { id } = (await find()) ?? {};
      if (id !== undefined) await atCloud(network, (groupId) => list.remove(groupId, id));
    };
    return [{ run: () => atCloud(network, add), isDone: async () => !!(await find()), undo: { run: takeBack } }];
  };
  return storePart(editing, 'deliveryReport.addFail', runSteps(progress, row, settle));
};

export const removeRow = (editing: Editing, list: List, id: Id, failure: string): Promise<void> => {
  const isGone = async () => !(await readRows(editing, list)).some((row) => row.id === id);
  return storePart(
    editing,
    failure,
    changeAtCloud(editing.network, (groupId) => list.remove(groupId, id), isGone),
  );
};

/** Removes rows, then reads their part of the report again. */
export const useRemoval = (editing: Editing, part: Part, list: List, failure: string, onDone: () => void) =>
  useWrite((id: Id) => removeRow(editing, list, id, failure), partKey(editing.network, part), onDone);
