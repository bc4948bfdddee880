import { nativeModule, onNative } from '../nativeModule';
import type { OneKeyLogin } from './types';

export type * from './types';

const NAME = 'OneKeyLoginModule';
const module = () => nativeModule<Omit<OneKeyLogin, 'addLoginListener'>>(NAME);

export const oneKeyLogin: OneKeyLogin = {
  setDebugMode: (on) => module().setDebugMode(on),
  init: async () => module().init(),
  preLogin: async (timeout) => module().preLogin(timeout),
  clearPreLoginCache: () => module().clearPreLoginCache(),
  checkVerifyEnable: async () => module().checkVerifyEnable(),
  loginAuth: async (config) => module().loginAuth(config),
  addLoginListener: (listener) => onNative(NAME, 'loginEvent', listener),
};
