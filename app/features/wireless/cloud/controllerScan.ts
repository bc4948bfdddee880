import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, cloudCall, type GroupId } from '#/services/cloud/cloudCall';
import { type DeviceQuery, fetchOvraappDeviceList } from '#/services/cloud/devices';
import { checkRatioConfigAC, type RrmOperation } from './ratioConfig';

export const controllerScanKey = keyOfNetwork('rrm');

const path = (groupId: GroupId) => Urls.nimboPath.getOptimizeACState(groupId);

/** Has the controller's access points scan now, or at `scheduleTime` (ms). */
export const startControllerScan = cloudCall((groupId: GroupId, acSn: string, scheduleTime?: number) => ({
  method: 'POST',
  route: path(groupId),
  data: { acSn, scheduleTime },
}));

export const cancelControllerScan = cloudCall((groupId: GroupId, acSn: string) => ({
  method: 'DELETE',
  route: path(groupId),
  data: { acSn },
}));

/** All scans, the latest first. */
export const getControllerScans = cloudCall(
  (groupId: GroupId): CloudRequest<{ rrmOperates: RrmOperation[] }> => ({ method: 'GET', route: path(groupId) }),
);

/** The serial number of the network's access controller; empty when none is online. */
export const getAcSn = async (network: NetworkRecord): Promise<string> => {
  const query: DeviceQuery = { page: 1, perPage: 20, status: 'ON', productType: 'AC' };
  const { deviceList } = await atCloud(network, () => fetchOvraappDeviceList(network, query));
  return deviceList?.[0]?.serialNumber ?? '';
};

export const isScanning = ({ state }: RrmOperation): boolean => state === 0;

/** The moment for which a scan is set; undefined when none waits. */
export const scheduledTimeOf = ({ state, scheduleTime }: RrmOperation): number | undefined =>
  state === undefined || state === null ? scheduleTime || undefined : undefined;

export const readControllerScan = async (network: NetworkRecord): Promise<RrmOperation> => {
  const reply = await checkRatioConfigAC(network);
  if (!reply.success) throw new Error(reply.msg);
  return reply.rrmDetails ?? {};
};

/** "scan": now; "schedule": at `time` (ms); "cancel": not at the set time. */
export type ScanOrder = 'scan' | 'schedule' | 'cancel';

/** Whether the order has been carried out. */
const isDone = (order: ScanOrder, operation: RrmOperation, time?: number) => {
  if (order === 'scan') return isScanning(operation);
  const wantedTime = order === 'cancel' ? undefined : time;
  return !isScanning(operation) && scheduledTimeOf(operation) === wantedTime;
};

/**
 * Has the access points behind a controller scan now or at `time`, or cancels the scan that is set. Does nothing if
 * that has already happened: another user may have done it, or an answer was lost. Throws if another user has changed
 * the schedule since `seenOperation` was read.
 */
export const orderControllerScan = async (
  network: NetworkRecord,
  order: ScanOrder,
  seenOperation: RrmOperation,
  time?: number,
): Promise<void> => {
  const currentOperation = await readControllerScan(network);
  if (isDone(order, currentOperation, time)) return;
  if (isScanning(currentOperation)) throw new Error(I18n.t('OptimizeIntl.hasBegun'));
  if (scheduledTimeOf(currentOperation) !== scheduledTimeOf(seenOperation))
    throw new Error(I18n.t('OptimizeIntl.changedMeanwhile'));
  const acSn = await getAcSn(network);
  if (!acSn) throw new Error(I18n.t('OptimizeIntl.noACOnline'));
  const send = (groupId: number) =>
    order === 'cancel' ? cancelControllerScan(groupId, acSn) : startControllerScan(groupId, acSn, time);
  await changeAtCloud(network, send, async () => isDone(order, await readControllerScan(network), time));
};
