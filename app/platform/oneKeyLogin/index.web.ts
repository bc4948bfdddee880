import { room } from '../simulatedPhone';
import { systemSheet } from '../systemSheet';
import type { OneKeyLogin } from './types';

export type * from './types';

/** The number of the phone's SIM card, empty when it has none. */
const ownNumber = async () => (await room<{ number: string }>('sim')).number;

const listeners = new Set<(event: { loginBtn: number }) => void>();

export const oneKeyLogin: OneKeyLogin = {
  setDebugMode: () => {},
  init: async () => ({ code: 8000 }),
  preLogin: async () => ({ code: 7000 }),
  clearPreLoginCache: () => {},
  checkVerifyEnable: async () => (await ownNumber()) !== '',
  loginAuth: async ({ loginBtnText }) => {
    const number = await ownNumber();
    const choice = await systemSheet({
      title: 'Carrier login',
      message: number.replace(/(\d{3})\d+(\d{4})/, '$1****$2'),
      choices: [
        { value: 'login', label: `${loginBtnText ?? 'Log in'}` },
        { value: 'wechat', label: 'WeChat' },
        { value: 'other', label: 'Log in another way' },
      ],
    });
    if (choice?.value === 'login') return { code: 6000, content: `token-${number}` };
    for (const listener of [...listeners])
      listener({ loginBtn: choice ? ['wechat', 'other'].indexOf(choice.value) : -1 });
    return new Promise(() => {});
  },
  addLoginListener: (listener) => {
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  },
};
