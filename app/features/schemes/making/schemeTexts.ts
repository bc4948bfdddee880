import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';

/** Texts of the domestic and the international edition, or one text for both. */
export const schemeTexts = {
  title: ['makeSchemes.makeSchemes', 'MakeSchemesIntl.title1'],
  manage: ['makeSchemes.management', 'MakeSchemesIntl.manage'],
  suggest: ['makeSchemes.noFoundScence', 'FeedbackIntl.title'],
  developing: ['makeSchemes.functionDeveloping', 'account.developing'],
  notOpened: ['makeSchemes.getSolutionFailed', 'MakeSchemesIntl.getSchemeFailed'],
  copied: ['makeSchemes.copySolutionOk', 'MakeSchemesIntl.copied'],
  notCopied: ['makeSchemes.copySolutionFailded', 'MakeSchemesIntl.copyFailed'],
  confirmDelete: ['makeSchemes.confirmDelete', 'MakeSchemesIntl.confirmDelete'],
  deleted: ['makeSchemes.deleted', 'MakeSchemesIntl.deleted'],
  notDeleted: ['makeSchemes.delSolutionFailed', 'MakeSchemesIntl.deleteFailed'],

  wholePlace: ['makeSchemes.internetRequire', 'MakeSchemesIntl.requirementTitle'],
  areaMissing: ['makeSchemes.areaNullError', 'MakeSchemesIntl.areaHint1'],
  areaExceeds: ['makeSchemes.areaExceedLimitError', 'MakeSchemesIntl.areaExceed'],
  peopleMissing: ['makeSchemes.personNumNullError', 'MakeSchemesIntl.staCountHint2'],
  peopleExceed: ['makeSchemes.personNumExceedLimitError', 'MakeSchemesIntl.staCountExceed'],
  lineExceeds: ['makeSchemes.bandExceed1000', 'MakeSchemesIntl.bandWidthExceed'],

  whichRooms: ['makeSchemes.inputInternetRequire', 'MakeSchemesIntl.enterRequirement'],
  roomCount: ['makeSchemes.roomCount', 'MakeSchemesIntl.roomCount1'],
  peoplePerRoom: 'MakeSchemesIntl.staPerRoom',
  socketsPerRoom: 'MakeSchemesIntl.linkPerRoom',
  chooseMounting: 'MakeSchemesIntl.chooseAP1',
  wall: 'MakeSchemesIntl.wallAp1',
  celling: 'MakeSchemesIntl.cellAp1',
  roomsMissing: ['makeSchemes.roomNullError', 'MakeSchemesIntl.roomCountHint1'],
  roomPeopleMissing: ['makeSchemes.roomPersonNullError', 'MakeSchemesIntl.staCountHint1'],
  noRooms: ['makeSchemes.placeNullError', 'MakeSchemesIntl.placeSelectHint1'],

  whichSwitches: ['makeSchemes.selectSwith', 'MakeSchemesIntl.selectSwitch'],
  portRate: ['makeSchemes.portRate', 'MakeSchemesIntl.interfaceBand'],
  layer3: ['makeSchemes.isCoreDeviceNeed3Layer', 'MakeSchemesIntl.isThreeLevel'],
  managed: ['makeSchemes.isCoreDeviceNeedNetworkManage', 'MakeSchemesIntl.requireManager'],
} as const;

/** Returns a function that gives such texts by their names. */
export const textsOf =
  <Name extends string>(texts: Record<Name, string | readonly [string, string]>) =>
  (name: Name, params?: object): string => {
    const text: string | readonly [string, string] = texts[name];
    return I18n.t(typeof text === 'string' ? text : text[Constant.isIntlVersion() ? 1 : 0], params);
  };

export type SchemeText = keyof typeof schemeTexts;

export const schemeText = textsOf(schemeTexts);
