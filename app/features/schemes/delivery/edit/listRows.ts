import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { useWrite } from '#/core/changes/useWrite';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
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
import { type Part, partKey, storePart } from './reportParts';

type Id = string | number;
type ListRow = { id?: Id };

export type List<T extends ListRow = ListRow> = {
  read: (groupId: GroupId) => Promise<CloudResult<{ list: T[] }>>;
  remove: (groupId: GroupId, id: Id) => Promise<CloudResult>;
};

/** The lists of a report. */
export const reportLists = {
  team: { read: getDeliveryTeamInfo, remove: deleteDeliveryTeamInfo },
  models: { read: getDeliveryDeviceOverview, remove: deleteDeliveryDeviceOverview },
  devices: { read: getDeliveryDeviceDetails, remove: deleteDeliveryDeviceDetails },
  cameras: { read: getMonitorDevList, remove: deleteMonitorDev },
};

export const readRows = async <T extends ListRow>(network: NetworkRecord, { read }: List<T>): Promise<T[]> =>
  (await atCloud(network, read)).list ?? [];

/** Returns whether a row has all these values. */
export const hasValues = (row: object, values: object): boolean =>
  Object.entries(values).every(([name, value]) => `${row[name as keyof typeof row] ?? ''}` === `${value ?? ''}`);

/**
 * Adds a row to a list of the report. `progress` belongs to the row's form: if the user sends it again after an error,
 * the row isn't added twice. Another form can add the same row again.
 */
export const addRow = (
  progress: ChangeProgress,
  network: NetworkRecord,
  list: List,
  row: object,
  add: () => Promise<CloudResult>,
): Promise<void> => {
  const planSteps = async () => {
    const oldIds = (await readRows(network, list)).map(({ id }) => id);
    const findAdded = async () =>
      (await readRows(network, list)).find((newRow) => !oldIds.includes(newRow.id) && hasValues(newRow, row));
    // The user has corrected the row after a try without an answer.
    const removeAdded = async () => {
      const id = (await findAdded())?.id;
      if (id !== undefined) await atCloud(network, (groupId) => list.remove(groupId, id));
    };
    return [
      { run: () => atCloud(network, add), isDone: async () => !!(await findAdded()), undo: { run: removeAdded } },
    ];
  };
  return storePart(network, 'deliveryReport.addFail', runSteps(progress, row, planSteps));
};

/** Removes a row from a list of the report. Errors begin with the text `failure`. */
export const removeRow = (network: NetworkRecord, list: List, id: Id, failure: string): Promise<void> => {
  const isGone = async () => !(await readRows(network, list)).some((row) => row.id === id);
  return storePart(
    network,
    failure,
    changeAtCloud(network, (groupId) => list.remove(groupId, id), isGone),
  );
};

/** Removes rows, then reads their part of the report again. */
export const useRemoval = (network: NetworkRecord, part: Part, list: List, failure: string, onDone: () => void) =>
  useWrite((id: Id) => removeRow(network, list, id, failure), partKey(network, part), onDone);
