import { phoneId } from '../simulatedPhone';
import { systemSheet } from '../systemSheet';
import type { Wechat, WechatReply, WechatShareMessage } from './types';

export type * from './types';

const CANCELLED: WechatReply = { errCode: -2, errStr: 'Cancelled' };

const send = async (to: string, { title, description, webpageUrl }: WechatShareMessage) => {
  const message = [title, description, webpageUrl].filter(Boolean).join('\n');
  const choice = await systemSheet({ title: `WeChat: ${to}`, message, choices: [{ value: 'send', label: 'Send' }] });
  return choice ? { errCode: 0, errStr: '' } : CANCELLED;
};

export const wechat: Wechat = {
  registerApp: async (appId) => appId !== '',
  isWXAppInstalled: async () => true,
  sendAuthRequest: async () => {
    const choices = [{ value: 'allow', label: 'Allow' }];
    const choice = await systemSheet({ title: 'WeChat', message: 'Log in to the application?', choices });
    return choice ? { errCode: 0, errStr: '', code: `wechat-${phoneId()}` } : CANCELLED;
  },
  shareToTimeline: (message) => send('Moments', message),
  shareToSession: (message) => send('Chat', message),
};
