import { nativeModule, onNative, tellNative } from '../nativeModule';
import type { OneKeyLogin } from './types';

export type * from './types';

const NAME = 'OneKeyLoginModule';
type Module = Omit<OneKeyLogin, 'addLoginListener'>;
const module = () => nativeModule<Module>(NAME);

export const oneKeyLogin: OneKeyLogin = {
  setDebugMode: (isOn) => tellNative<Module>(NAME, (loginModule) => loginModule.setDebugMode(isOn)),
  init: async () => module().init(),
  preLogin: async (timeout) => module().preLogin(timeout),
  clearPreLoginCache: () => tellNative<Module>(NAME, (loginModule) => loginModule.clearPreLoginCache()),
  checkVerifyEnable: async () => module().checkVerifyEnable(),
  loginAuth: async (config) => module().loginAuth(config),
  addLoginListener: (listener) => onNative(NAME, 'loginEvent', listener),
};
