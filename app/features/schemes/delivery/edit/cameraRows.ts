import { changedIn } from '#/core/helpers/changedIn';
import type { CloudMonitorRow, MonitorDeviceRow } from '../records';
import { getMonitorDevList, setMonitorDev } from '../reportCalls';
import { holds, readRows, rowAdder } from './listRows';
import { type Editing, storePart } from './useEditing';

/** What goes with a remark is chosen anew with the camera. */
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

/** Stores the camera of one form, which opened with `before`; empty for a new one. */
export const cameraSaver = (editing: Editing, before: Partial<MonitorDeviceRow>) => {
  const groupId = editing.network.nimboGroupId;
  const cameras = { read: () => getMonitorDevList(groupId), failure: 'deliveryReport.saveMonitorFail' };
  const store = (data: CloudMonitorRow) => () => setMonitorDev(groupId, { groupId, data });
  const add = rowAdder(editing, cameras);
  return async (item: MonitorDeviceRow): Promise<void> => {
    const { id, remarkId, ...typed } = toCloudRow(item);
    if (id === undefined) return add(typed, store({ ...typed, remarkId }));
    const find = async () => (await readRows(editing, cameras)).find((one) => one.id === id);
    const changes = changedIn<Partial<CloudMonitorRow>>(typed, toCloudRow({ ...item, ...before }));
    // What the user left alone stays as it is by now, the catalogue's id with its words.
    const data = { id, ...typed, ...(await find()), ...changes, ...('remark' in changes && { remarkId }) };
    await storePart(editing, cameras.failure, store(data), async () => holds((await find()) ?? {}, data));
  };
};
