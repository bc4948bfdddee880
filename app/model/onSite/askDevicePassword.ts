import { overlays } from '#/core/overlays';
import type { PasswordScreen } from './reLogin';

/** Asks the user for the password of a device. Returns undefined if the user cancels. */
export const askDevicePassword = (title: string): Promise<string | undefined> =>
  new Promise((answer) => {
    overlays.show({ kind: 'password', title, answer });
  });

/**
 * Lets `kestroReLogin` ask the user for the password of a device. `titleAfterRefusal`: the title after a refused
 * password.
 */
export const passwordScreen = (
  title: string,
  onInputPwdCancel = () => {},
  titleAfterRefusal = title,
): PasswordScreen => ({
  onInputPwdCancel,
  setState: async ({ onInputPwdConfirm, onInputPwdCancel: callOff }) => {
    if (!onInputPwdConfirm) return;
    const currentTitle = title;
    title = titleAfterRefusal;
    const password = await askDevicePassword(currentTitle);
    if (password === undefined) callOff?.();
    else onInputPwdConfirm(password);
  },
});
