import type { ChangeProgress } from '#/core/changes/runSteps';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { changedIn } from '#/core/helpers/changedIn';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudMonitorRow, MonitorDeviceRow } from '../records';
import { setMonitorDev } from '../reportCalls';
import { addRow, hasValues, readRows, reportLists } from './listRows';
import { storePart } from './reportParts';

/** Returns a camera of the cloud as the form shows it, without `remarkId`, which is chosen anew with the camera. */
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

/**
 * Adds a camera to the report's list, or changes the stored one. `progress` belongs to the form, so that a repeated try
 * doesn't add it twice. `before`: the form's initial values, empty for a new camera.
 */
export const saveCamera = async (
  progress: ChangeProgress,
  network: NetworkRecord,
  before: Partial<MonitorDeviceRow>,
  item: MonitorDeviceRow,
): Promise<void> => {
  const { id, remarkId, ...values } = toCloudRow(item);
  if (id === undefined) {
    const groupId = network.nimboGroupId;
    const add = () => setMonitorDev(groupId, { groupId, data: { ...values, remarkId } });
    return addRow(progress, network, reportLists.cameras, values, add);
  }
  // What `before` lacks counts as unchanged.
  const changes = changedIn<Partial<CloudMonitorRow>>(values, toCloudRow({ ...item, ...before }));
  const findCamera = async () => (await readRows(network, reportLists.cameras)).find((camera) => camera.id === id);
  const save = async () => {
    // If the cloud has lost the camera, `values` have all of it.
    const camera: CloudMonitorRow = { id, ...values, ...(await findCamera()), ...changes };
    // The cloud wants the id of a new remark, and keeps that of the old one.
    const data: CloudMonitorRow = 'remark' in changes ? { ...camera, remarkId } : camera;
    await atCloud(network, (groupId) => setMonitorDev(groupId, { groupId, data }));
  };
  const isSaved = async () => hasValues((await findCamera()) ?? {}, changes);
  await storePart(network, 'deliveryReport.saveMonitorFail', writeAndVerify(save, isSaved));
};
