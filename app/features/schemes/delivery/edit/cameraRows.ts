import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';
import { changedIn } from '#/core/helpers/changedIn';
import { atCloud } from '#/model/cloud/atCloud';
import type { CloudMonitorRow, MonitorDeviceRow } from '../records';
import { setMonitorDev } from '../reportCalls';
import { addRow, holds, lists, readRows } from './listRows';
import { type Editing, storePart } from './useEditing';

/** Without `remarkId`, which is chosen anew with the camera. */
export const toScreenRow = ({ id, mfrs, model, cctvType, amount, remark, addingMode }: CloudMonitorRow) =>
  ({
    id,
    manufacture: mfrs,
    productClass: model,
    productType: cctvType ?? '',
    count: `${amount}`,
    remark: remark ?? '',
    addingMode,
  }) satisfies MonitorDeviceRow;

const toCloudRow = (row: MonitorDeviceRow): CloudMonitorRow => ({
  id: row.id,
  mfrs: row.manufacture,
  cctvType: row.productType,
  model: row.productClass,
  amount: Number.parseInt(row.count, 10),
  remarkId: row.remarkId,
  remark: row.remark,
  addingMode: row.addingMode || 'CUSTOM',
});

/** Stores the camera of one form. `progress` belongs to that form. `before`: the form's initial values, empty for a new camera. */
export const saveCamera = async (
  progress: ChangeProgress,
  editing: Editing,
  before: Partial<MonitorDeviceRow>,
  item: MonitorDeviceRow,
): Promise<void> => {
  const { network } = editing;
  const groupId = network.nimboGroupId;
  const store = (data: CloudMonitorRow) => () => setMonitorDev(groupId, { groupId, data });
  const { id, remarkId, ...typed } = toCloudRow(item);
  if (id === undefined) return addRow(progress, editing, lists.cameras, typed, store({ ...typed, remarkId }));
  const find = async () => (await readRows(editing, lists.cameras)).find((one) => one.id === id);
  const change = (from: CloudMonitorRow, to: CloudMonitorRow): Step => {
    const { remarkId: wordsId, ...changes } = changedIn<Partial<CloudMonitorRow>>(to, from);
    return {
      // Keeps the current values of unchanged fields. The remark's id changes only with the remark.
      run: async () => {
        const current = { id, ...typed, ...(await find()) };
        const data = {
          ...current,
          ...changes,
          ...('remark' in changes && ({ remarkId: wordsId } satisfies Partial<CloudMonitorRow>)),
        };
        await atCloud(network, store(data));
      },
      isDone: async () => holds((await find()) ?? {}, changes),
      get undo() {
        return change(to, from);
      },
    };
  };
  const opened = toCloudRow({ ...item, remarkId: undefined, ...before });
  const saved = runSteps(progress, item, async () => [change(opened, { ...typed, remarkId })]);
  await storePart(editing, 'deliveryReport.saveMonitorFail', saved);
};
