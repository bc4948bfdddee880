import { I18n } from '#/core/text/I18n';

/**
 * Parts of the devices' messages, always in Chinese, with the texts for other languages. The last one matches all
 * others.
 */
const reasons: [messagePart: string, key: string][] = [
  ['密码错误', 'wrongPassword'],
  ['可能设备已下线', 'offline'],
  ['可能网络已经合并成功', 'merged'],
  ['', 'failed'],
];

const COMMAND_FAILED = '执行命令出错';
const CHINESE = /[\u4e00-\u9fff][^\n:]*/g;

const translate = (reason: string) =>
  I18n.t(`ConflictHandle.said.${reasons.find(([messagePart]) => reason.includes(messagePart))?.[1]}`);

/** Translates the reason of a failure for the user. */
export const readableReason = (reason: string): string => {
  const text = reason.replaceAll(COMMAND_FAILED, I18n.t('ConflictHandle.conflictCombineFailed'));
  return I18n.locale.startsWith('zh') ? text : text.replace(CHINESE, translate);
};
