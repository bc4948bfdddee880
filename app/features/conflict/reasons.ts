import { I18n } from '#/core/text/I18n';

/** What the devices say, in English. The last rule takes all the rest. */
const _reasonEnMapping: [said: string, text: string][] = [
  ['密码错误', 'Password Error.'],
  ['可能设备已下线', 'Device is unreachable，it’s maybe offline.'],
  ['可能网络已经合并成功', 'Not found the device，it’s maybe merged by, please try again after a momment.'],
  ['', 'Configuration Failed.'],
];

const COMMAND_FAILED = '执行命令出错';
const CHINESE = /[\u4e00-\u9fff][^\n:]*/g;

const inEnglish = (reason: string) => _reasonEnMapping.find(([said]) => reason.includes(said))?.[1] ?? reason;

/** The reason of a failure as the user can read it. */
export const readableReason = (reason: string): string => {
  const text = reason.replaceAll(COMMAND_FAILED, I18n.t('ConflictHandle.conflictCombineFailed'));
  return I18n.locale.startsWith('zh') ? text : text.replace(CHINESE, inEnglish);
};
