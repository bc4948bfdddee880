import { nativeModule } from '../nativeModule';
import type { Wechat } from './types';

export type * from './types';

const module = () => nativeModule<Wechat>('WechatModule');

export const wechat: Wechat = {
  registerApp: async (appId, universalLink = '') => module().registerApp(appId, universalLink),
  isWXAppInstalled: async () => module().isWXAppInstalled(),
  sendAuthRequest: async (scope, state) => module().sendAuthRequest(scope, state),
  shareToTimeline: async (message) => module().shareToTimeline(message),
  shareToSession: async (message) => module().shareToSession(message),
};
