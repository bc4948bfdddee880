import { Unanswered } from '#/core/changes/ensureSuccess';
import { formatDateTime } from '#/core/helpers/format';
import { inTurn } from '#/core/helpers/inTurn';
import { isValidCopyRight, isValidReportName } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DeliveryTitleInfo, ReportValues } from '../records';
import {
  getDeliveryPdfInfo,
  getDeliveryTitleInfo,
  updateDeliveryPdfInfo,
  updateDeliveryTitleInfo,
} from '../reportCalls';
import { type Editing, storePart } from './useEditing';

/** The fields that are stored when the user saves. */
type ReportForm = Required<Omit<ReportValues, 'deliveryTime'>> & { rightsReserved: string };

/** What the user has changed. */
export type Typed = Partial<ReportForm>;

/** Changes that couldn't be saved, kept for when the user opens the editor again. */
export type Unsaved = {
  typed?: Typed;
  /** The introductions that the user has seen, once he has begun to write another. */
  seen?: string[];
};

type Title = Omit<DeliveryTitleInfo, 'deliveryTime'> & Pick<ReportValues, 'reportTitle' | 'projectIntroduction'>;

/** Returns the stored values. What the cloud lacks is absent. */
const storedTitle = (info: Title): ReportValues => ({
  reportTitle: info.reportTitle,
  projectIntroduction: info.projectIntroduction,
  showProjectTeam: info.containTeamInfo,
  showSmartCheck: info.ignoreDiagnoseWarn,
  showPortUnAndDownLink: info.containTopoDetail,
  showMonitorInfo: info.containCctv,
});

/** Returns the values that the form shows. */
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

/** Returns the line's error for the user. An empty line is valid and gets its default. */
export const titleFault = ({ reportTitle }: Typed) =>
  reportTitle && !isValidReportName(reportTitle) ? I18n.t('deliveryReport.reportTitleInputTip') : undefined;
export const copyrightFault = ({ rightsReserved }: Typed) =>
  rightsReserved && !isValidCopyRight(rightsReserved) ? I18n.t('deliveryReport.pleaseInputCopyright') : undefined;

/** Replaces emptied lines by their defaults. */
const filled = (network: NetworkRecord, typed: Typed): Typed => ({
  ...typed,
  ...(typed.reportTitle?.trim() === '' && ({ reportTitle: network.networkName ?? '' } satisfies Partial<ReportForm>)),
  ...(typed.rightsReserved?.trim() === '' && ({ rightsReserved: copyrightForm('') } satisfies Partial<ReportForm>)),
});

// The cloud may take a record only as a whole, so unchanged fields are sent, too. The phone's own writes take turns: otherwise
// a slow upload of the logo would restore an old text.

const atTitle = <T>({ lnid }: NetworkRecord, work: () => Promise<T>) => inTurn(`report title ${lnid}`, work);
const atPdfInfo = <T>(work: () => Promise<T>) => inTurn('report pdf info', work);

const isStored = (form: object, info: Title) =>
  Object.entries(form).every(([name, value]) => value === storedTitle(info)[name as keyof ReportValues]);

const saveTitle = (network: NetworkRecord, typed: Typed, seen?: string[]) =>
  atTitle(network, async () => {
    const current = await atCloud(network, getDeliveryTitleInfo);
    const form = titleForm(network, current, typed);
    if (isStored(form, current)) return;
    // The user reads a colleague's new text before his own replaces it.
    const text = current.projectIntroduction ?? '';
    const isNew = form.projectIntroduction !== text && seen?.includes(text) === false;
    seen?.push(text, form.projectIntroduction);
    if (isNew) throw new Error(I18n.t('deliveryReport.introductionChanged', { text }));
    const values = { ...form, deliveryTime: current.deliveryTime };
    await changeAtCloud(
      network,
      (groupId) => updateDeliveryTitleInfo(groupId, values),
      async () => isStored(form, await atCloud(network, getDeliveryTitleInfo)),
    );
  });

const dayOf = (time: string | number | Date = '') => formatDateTime(new Date(time), 'yyyy-MM-dd');

export const storeDate = async (editing: Editing, deliveryTime: Date): Promise<void> => {
  const { network } = editing;
  const change = async () => {
    const { reportTitle, projectIntroduction } = await atCloud(network, getDeliveryTitleInfo);
    await changeAtCloud(
      network,
      (groupId) => updateDeliveryTitleInfo(groupId, { reportTitle, projectIntroduction, deliveryTime }),
      async () => dayOf((await atCloud(network, getDeliveryTitleInfo)).deliveryTime) === dayOf(deliveryTime),
    );
  };
  await storePart(editing, 'deliveryReport.updateDeliveryTimeFail', atTitle(network, change));
};

export const storeLogo = async (editing: Editing, picture: { path: string; mime: string }): Promise<void> => {
  const { network } = editing;
  const change = async () => {
    const { rightsReserved, logo } = await atCloud(network, getDeliveryPdfInfo);
    await changeAtCloud(
      network,
      () => updateDeliveryPdfInfo(picture, rightsReserved),
      // Each picture has its own address.
      async () => (await atCloud(network, getDeliveryPdfInfo)).logo !== logo,
    );
  };
  await storePart(editing, 'deliveryReport.uploadFail', atPdfInfo(change));
};

const saveCopyright = async (network: NetworkRecord, typed: Typed) => {
  const read = async () => (await atCloud(network, getDeliveryPdfInfo)).rightsReserved;
  const current = await read();
  const wanted = copyrightForm(current, typed);
  if (wanted === current) return;
  const change = () =>
    changeAtCloud(
      network,
      () => updateDeliveryPdfInfo(undefined, wanted),
      async () => (await read()) === wanted,
    );
  await atPdfInfo(change);
};

/**
 * Stores the form. Keeps what a colleague has changed since it was read, and skips records without changes. If one record is
 * refused, stores the other all the same.
 */
export const saveReport = async ({ network, noteChange }: Editing, typed: Typed, seen?: string[]): Promise<void> => {
  const changes = filled(network, typed);
  const faults: unknown[] = [];
  for (const save of [saveCopyright, saveTitle])
    await save(network, changes, seen).catch((fault) => faults.push(fault));
  const unanswered = faults.find((fault) => fault instanceof Unanswered);
  if (unanswered || faults.length < 2) noteChange();
  const [fault] = faults;
  if (fault) throw unanswered ?? new Error(`${I18n.t('deliveryReport.saveFail')}\n${(fault as Error).message}`);
};
