import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const parts = {
  title: ['form', 'title'],
  pdf: ['form', 'pdf'],
  team: ['team'],
  devices: ['devices'],
  cameras: ['cameras'],
  makers: ['makers'],
};

export type Part = keyof typeof parts;

export const partKey = ({ lnid }: NetworkRecord, part: Part) => ['deliveryReport', lnid, ...parts[part]];

/** The parts that are stored when the user saves. */
export const formKey = ({ lnid }: NetworkRecord) => ['deliveryReport', lnid, 'form'];

/** The report itself, as the cloud has made it. */
export const reportKey = ({ lnid }: NetworkRecord) => ['deliveryPdf', lnid];

/** Has the report made anew as soon as the user returns to it. Call it after each change that may be stored. */
export const renewReport = (network: NetworkRecord) =>
  void queryClient.invalidateQueries({ queryKey: reportKey(network) });

/** Waits for a change of the report. Errors begin with the text `failure`. */
export const storePart = async (network: NetworkRecord, failure: string, change: Promise<void>): Promise<void> => {
  try {
    await change;
  } catch (error) {
    throw error instanceof Unanswered ? error : new Error(`${I18n.t(failure)}\n${(error as Error).message}`);
  } finally {
    renewReport(network);
  }
};
