import { I18n } from '#/core/text/I18n';

/** Translates a device's answer to a refused login; empty for any other text. */
export const kestroMsgMap = (text: string | null | undefined): string => {
  const digits = (text ?? '').replace(/\D/g, '');
  if (['用户名密码错误', '还剩下', '尝试机会'].every((phrase) => text?.includes(phrase))) {
    return I18n.t('common.kestroErrorPassword', { num: digits });
  }
  if (!text?.includes('失败次数超限')) return '';
  return digits ? I18n.t('common.kestroErrorCount', { second: digits }) : I18n.t('common.kestroLocked');
};
