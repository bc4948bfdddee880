import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { NoticeData } from './NoticeRecord';

const texts: Record<NonNullable<NoticeData['fenglei']>, [category: string, solution: string]> = {
  warn: ['notice.warn', 'notice.warnSolution'],
  notice: ['notice.notice', 'notice.noticeSolution'],
  lucky: ['notice.lucky', 'notice.luckSolution'],
  score: ['notice.score', 'notice.defaultSolution'],
};

const textsOf = ({ fenglei }: NoticeData) =>
  (fenglei && texts[fenglei]) ?? ['notice.defaultFenlei', 'notice.defaultSolution'];

/** What kind of notice it is. */
export const translateFenglei = (data: NoticeData) => I18n.t(textsOf(data)[0]);
/** Returns the text of the row that opens the solution. */
export const translateSolutionFlag = (data: NoticeData) => I18n.t(textsOf(data)[1]);
export const getNoticeColor = ({ fenglei }: NoticeData) => (fenglei === 'warn' ? Colors.danger5 : Colors.primary5);

/** A device's name until the user gives it one. */
const FACTORY_NAME = 'tolvar';

export const _getDeviceMsg = ({ sn, deviceName = '' }: NoticeData) =>
  sn && `${deviceName === FACTORY_NAME ? I18n.t('common.unnamedDevice') : deviceName} (${sn})`.trim();

/** Returns the notice in one line, with its device. */
export const noticeLine = (data: NoticeData): string => {
  const { sn = '', deviceName, warnLog = '' } = data;
  const [line = ''] = warnLog.split('\n');
  if (!sn || line.includes(deviceName || sn)) return line;
  return labelled(deviceName && deviceName !== FACTORY_NAME ? deviceName : `${_getDeviceMsg(data)}`, line);
};
