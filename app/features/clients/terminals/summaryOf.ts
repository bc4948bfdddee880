import { I18n } from '#/core/text/I18n';
import type { StaFilter } from '#/model/clients/staFilter';

/** Returns how many clients a block or allow list names, or that everybody may join. */
export const summaryOf = ({ type, macList: { length: count } }: StaFilter) => {
  if (!count) return I18n.t('StaBlackWhiteList.everybody');
  return I18n.t(type === 'allow' ? 'StaBlackWhiteList.allowed' : 'StaBlackWhiteList.denied', { count });
};
