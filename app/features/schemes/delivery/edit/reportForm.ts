import { Unanswered } from '#/core/changes/ensureSuccess';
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
import { deliveryDate, deliveryDay, noonOf } from './deliveryDay';
import { renewReport, storePart } from './reportParts';

/** The fields that are stored when the user saves. */
type ReportForm = Required<Omit<ReportValues, 'deliveryTime'>> & { rightsReserved: string };

/** The fields that the user has changed. */
export type TypedValues = Partial<ReportForm>;

/** Changes that couldn't be saved, kept for when the user opens the editor again. */
export type UnsavedReport = {
  typedValues?: TypedValues;
  /** The introductions that the user has seen, once he has begun to write another. */
  seenIntroductions?: string[];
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

/** Returns the values that the form shows: what the user has typed, else what the cloud has stored, else a default. */
export const titleForm = (network: NetworkRecord, info: Title, typedValues: TypedValues = {}) => {
  const { rightsReserved: _, ...changes } = typedValues;
  const storedValues = storedTitle(info);
  return {
    projectIntroduction: storedValues.projectIntroduction ?? '',
    showProjectTeam: storedValues.showProjectTeam ?? true,
    showSmartCheck: storedValues.showSmartCheck ?? true,
    showPortUnAndDownLink: storedValues.showPortUnAndDownLink ?? true,
    showMonitorInfo: storedValues.showMonitorInfo ?? false,
    ...changes,
    reportTitle: typedValues.reportTitle ?? (storedValues.reportTitle || network.networkName || ''),
  };
};

export const copyrightForm = (storedLine: string | undefined, { rightsReserved }: TypedValues = {}) =>
  rightsReserved ?? (storedLine || I18n.t('deliveryReport.copyright'));

// The errors of the title and the copyright line. An empty line is valid and gets its default.

export const titleFault = ({ reportTitle }: TypedValues) =>
  reportTitle && !isValidReportName(reportTitle) ? I18n.t('deliveryReport.reportTitleInputTip') : undefined;
export const copyrightFault = ({ rightsReserved }: TypedValues) =>
  rightsReserved && !isValidCopyRight(rightsReserved) ? I18n.t('deliveryReport.pleaseInputCopyright') : undefined;

/** Replaces emptied lines by their defaults. */
const withDefaults = (network: NetworkRecord, typedValues: TypedValues): TypedValues => ({
  ...typedValues,
  ...(typedValues.reportTitle?.trim() === '' && ({ reportTitle: network.networkName ?? '' } satisfies TypedValues)),
  ...(typedValues.rightsReserved?.trim() === '' && ({ rightsReserved: copyrightForm('') } satisfies TypedValues)),
});

// The cloud may take a record only as a whole, so unchanged fields are sent, too. The phone's own writes take turns:
// otherwise a slow upload of the logo would restore an old text.

const inTitleTurn = <T>({ lnid }: NetworkRecord, work: () => Promise<T>) => inTurn(`report title ${lnid}`, work);
const inPdfInfoTurn = <T>(work: () => Promise<T>) => inTurn('report pdf info', work);

const isStored = (form: object, info: Title) =>
  Object.entries(form).every(([name, value]) => value === storedTitle(info)[name as keyof ReportValues]);

/**
 * Stores the title, the introduction and what the report contains. If a colleague has written another introduction
 * meanwhile, throws an error with that text once, so that the user reads it before his own replaces it.
 */
const saveTitle = (network: NetworkRecord, typedValues: TypedValues, seenIntroductions?: string[]) =>
  inTitleTurn(network, async () => {
    const storedInfo = await atCloud(network, getDeliveryTitleInfo);
    const form = titleForm(network, storedInfo, typedValues);
    if (isStored(form, storedInfo)) return;

    const text = storedInfo.projectIntroduction ?? '';
    const isUnseen = form.projectIntroduction !== text && seenIntroductions?.includes(text) === false;
    seenIntroductions?.push(text, form.projectIntroduction);
    if (isUnseen) throw new Error(I18n.t('deliveryReport.introductionChanged', { text }));

    // The day that the form shows. Without a stored date, it is the present one.
    const values: ReportValues = { ...form, deliveryTime: noonOf(deliveryDate(storedInfo.deliveryTime ?? new Date())) };
    await changeAtCloud(
      network,
      (groupId) => updateDeliveryTitleInfo(groupId, values),
      async () => isStored(form, await atCloud(network, getDeliveryTitleInfo)),
    );
  });

/** Stores the date of the report's first page, and leaves its title and introduction as they are in the cloud. */
export const storeDate = async (network: NetworkRecord, pickedDate: Date): Promise<void> => {
  const deliveryTime = noonOf(pickedDate);
  const change = async () => {
    const { reportTitle, projectIntroduction } = await atCloud(network, getDeliveryTitleInfo);
    await changeAtCloud(
      network,
      (groupId) => updateDeliveryTitleInfo(groupId, { reportTitle, projectIntroduction, deliveryTime }),
      async () =>
        deliveryDay((await atCloud(network, getDeliveryTitleInfo)).deliveryTime) === deliveryDay(deliveryTime),
    );
  };
  await storePart(network, 'deliveryReport.updateDeliveryTimeFail', inTitleTurn(network, change));
};

/** Stores the logo of the account's reports, and leaves the copyright line as it is in the cloud. */
export const storeLogo = async (network: NetworkRecord, picture: { path: string; mime: string }): Promise<void> => {
  const change = async () => {
    const { rightsReserved, logo } = await atCloud(network, getDeliveryPdfInfo);
    await changeAtCloud(
      network,
      () => updateDeliveryPdfInfo(picture, rightsReserved),
      // Each picture has its own address.
      async () => (await atCloud(network, getDeliveryPdfInfo)).logo !== logo,
    );
  };
  await storePart(network, 'deliveryReport.uploadFail', inPdfInfoTurn(change));
};

/** Stores the copyright line of the account's reports, if the user has changed it. */
const saveCopyright = async (network: NetworkRecord, typedValues: TypedValues) => {
  const readLine = async () => (await atCloud(network, getDeliveryPdfInfo)).rightsReserved;
  const oldLine = await readLine();
  const newLine = copyrightForm(oldLine, typedValues);
  if (newLine === oldLine) return;
  const change = () =>
    changeAtCloud(
      network,
      () => updateDeliveryPdfInfo(undefined, newLine),
      async () => (await readLine()) === newLine,
    );
  await inPdfInfoTurn(change);
};

/**
 * Stores the report's copyright line, title, introduction and contents, as far as the user has changed them. The cloud
 * keeps the copyright line apart from the rest: if one can't be stored, the other is all the same, and this throws. It
 * also throws if a colleague has written an introduction that isn't in `seenIntroductions`, and adds it there: only the
 * next try replaces it.
 */
export const saveReport = async (
  network: NetworkRecord,
  typedValues: TypedValues,
  seenIntroductions?: string[],
): Promise<void> => {
  const changes = withDefaults(network, typedValues);
  const errors: Error[] = [];
  for (const save of [saveCopyright, saveTitle]) {
    await save(network, changes, seenIntroductions).catch((error) => errors.push(error));
  }
  renewReport(network);
  const unanswered = errors.find((error) => error instanceof Unanswered);
  if (unanswered) throw unanswered;
  if (errors[0]) throw new Error(`${I18n.t('deliveryReport.saveFail')}\n${errors[0].message}`);
};
