import { isValidCopyRight, isValidReportName } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import type { DeliveryTitleInfo, ReportValues } from '../records';
import {
  getDeliveryPdfInfo,
  getDeliveryTitleInfo,
  updateDeliveryPdfInfo,
  updateDeliveryTitleInfo,
} from '../reportCalls';
import { type Editing, storePart } from './useEditing';

/** What is stored when the user saves. */
type ReportForm = Required<Omit<ReportValues, 'deliveryTime'>> & { rightsReserved: string };

/** What the user has changed. */
export type Typed = Partial<ReportForm>;

type Title = Omit<DeliveryTitleInfo, 'deliveryTime'> & Pick<ReportValues, 'reportTitle' | 'projectIntroduction'>;

/** As the cloud has it: what it lacks is absent. */
const storedTitle = (info: Title): ReportValues => ({
  reportTitle: info.reportTitle,
  projectIntroduction: info.projectIntroduction,
  showProjectTeam: info.containTeamInfo,
  showSmartCheck: info.ignoreDiagnoseWarn,
  showPortUnAndDownLink: info.containTopoDetail,
  showMonitorInfo: info.containCctv,
});

/** As the form shows it. */
export const titleForm = (network: NetworkRecord, info: Title, typed: Typed = {}) => {
  const { rightsReserved: _, ...changes } = typed;
  const stored = storedTitle(info);
  return {
    projectIntroduction: stored.projectIntroduction ?? '',
    showProjectTeam: stored.showProjectTeam ?? true,
    showSmartCheck: stored.showSmartCheck ?? true,
    showPortUnAndDownLink: stored.showPortUnAndDownLink ?? true,
    showMonitorInfo: stored.showMonitorInfo ?? false,
    ...changes,
    reportTitle: typed.reportTitle ?? (stored.reportTitle || network.networkName || ''),
  };
};

export const copyrightForm = (stored: string | undefined, { rightsReserved }: Typed = {}) =>
  rightsReserved ?? (stored || I18n.t('deliveryReport.copyright'));

/** What is wrong with a line, in words for the user. An empty one gets what stands there by itself. */
export const titleFault = ({ reportTitle }: Typed) =>
  reportTitle && !isValidReportName(reportTitle) ? I18n.t('deliveryReport.reportTitleInputTip') : undefined;
export const copyrightFault = ({ rightsReserved }: Typed) =>
  rightsReserved && !isValidCopyRight(rightsReserved) ? I18n.t('deliveryReport.pleaseInputCopyright') : undefined;

/** Lines that the user has emptied get what stands there by itself. */
const filled = (network: NetworkRecord, typed: Typed): Typed => ({
  ...typed,
  ...(typed.reportTitle?.trim() === '' && { reportTitle: network.networkName ?? '' }),
  ...(typed.rightsReserved?.trim() === '' && { rightsReserved: copyrightForm('') }),
});

// What the user hasn't changed goes along as the cloud has it: it may take a record as a whole.

const saveTitle = async (network: NetworkRecord, typed: Typed) => {
  const groupId = network.nimboGroupId;
  const now = await callInTenant(network, () => getDeliveryTitleInfo(groupId));
  if (!now.success) return false;
  const stored = storedTitle(now);
  const form = titleForm(network, now, typed);
  if (Object.entries(form).every(([name, value]) => value === stored[name as keyof ReportValues])) return true;
  const values = { ...form, deliveryTime: now.deliveryTime };
  return (await callInTenant(network, () => updateDeliveryTitleInfo(groupId, values))).success;
};

export const storeDate = async (editing: Editing, deliveryTime: Date): Promise<void> => {
  const { network } = editing;
  const groupId = network.nimboGroupId;
  const now = await callInTenant(network, () => getDeliveryTitleInfo(groupId));
  const { reportTitle, projectIntroduction } = now;
  await storePart(editing, 'deliveryReport.updateDeliveryTimeFail', async () =>
    now.success ? updateDeliveryTitleInfo(groupId, { reportTitle, projectIntroduction, deliveryTime }) : now,
  );
};

export const storeLogo = async (editing: Editing, picture: { path: string; mime: string }): Promise<void> => {
  const now = await callInTenant(editing.network, getDeliveryPdfInfo);
  await storePart(editing, 'deliveryReport.uploadFail', async () =>
    now.success ? updateDeliveryPdfInfo(picture, now.rightsReserved) : now,
  );
};

const saveCopyright = async (network: NetworkRecord, typed: Typed) => {
  const now = await callInTenant(network, getDeliveryPdfInfo);
  if (!now.success) return false;
  const wanted = copyrightForm(now.rightsReserved, typed);
  if (wanted === now.rightsReserved) return true;
  return (await callInTenant(network, () => updateDeliveryPdfInfo(undefined, wanted))).success;
};

/**
 * Stores what the form shows. A colleague may have been there since it was read: what he changed stays, and a record that
 * is as it should be is left alone. What one record refuses does not keep the other from being stored.
 */
export const saveReport = async ({ network, noteChange }: Editing, typed: Typed): Promise<void> => {
  const changes = filled(network, typed);
  const isCopyrightSaved = await saveCopyright(network, changes);
  const isTitleSaved = await saveTitle(network, changes);
  if (isCopyrightSaved || isTitleSaved) noteChange();
  if (!isCopyrightSaved || !isTitleSaved) throw new Error(I18n.t('deliveryReport.saveFail'));
};
