import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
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
/** What the way to its settlement is called. */
export const translateSolutionFlag = (data: NoticeData) => I18n.t(textsOf(data)[1]);
export const getNoticeColor = ({ fenglei }: NoticeData) => (fenglei === 'warn' ? Colors.danger5 : Colors.primary5);
