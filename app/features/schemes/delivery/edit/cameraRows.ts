import type { CloudMonitorRow, MonitorDeviceRow } from '../records';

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

export const toCloudRow = (row: MonitorDeviceRow): CloudMonitorRow => ({
  id: row.id,
  mfrs: row.manufacture,
  cctvType: row.productType,
  model: row.productClass,
  amount: Number.parseInt(row.count, 10),
  remarkId: row.remarkId,
  remark: row.remark,
  addingMode: row.addingMode || 'CUSTOM',
});
