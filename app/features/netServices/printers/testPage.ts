import { I18n } from '#/core/text/I18n';
import type { Run } from '#/core/useRun';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { getPrintJobInfo, getTestPrinterPage, startPrint } from '#/services/cloud/printers';

type Id = string | number;

const contentOf = async <T>(answer: Promise<CloudResult<{ data: T }>>): Promise<T> => {
  const { success, msg, data } = await answer;
  if (!success || !data) throw new Error(msg || I18n.t('common.unknownError'));
  return data;
};

/** Sends the test page to the printer. Returns the id of the print job. */
export const printTestPage = async (network: NetworkRecord, printerId: Id): Promise<{ jobId: Id }> => {
  const { fileUrl } = await inGroup(network, (groupId) => contentOf(getTestPrinterPage(printerId, groupId)));
  return inGroup(network, (groupId) => contentOf(startPrint({ groupId, printerId, fileUrl })));
};

/** "FINISH" and "FAILED" end a job. */
type PrintJob = Run & { status: string };

export const readPrintJob = async (network: NetworkRecord, jobId: Id): Promise<PrintJob> => {
  const { status } = await inGroup(network, (groupId) => contentOf(getPrintJobInfo(jobId, groupId)));
  return { status, isRunning: status !== 'FINISH' && status !== 'FAILED' };
};
