import { overlays } from '#/core/overlays';
import type { PasswordScreen } from './reLogin';

/** Asks for the password of a device: what was typed, or nothing when the user called it off. */
export const askDevicePassword = (title: string): Promise<string | undefined> =>
  new Promise((answer) => {
    overlays.show({ kind: 'password', title, answer });
  });

/** The same question for `kestroReLogin`. `again`: its title once a password was refused. */
export const passwordScreen = (title: string, onInputPwdCancel = () => {}, again = title): PasswordScreen => ({
  onInputPwdCancel,
  setState: async ({ onInputPwdConfirm, onInputPwdCancel: callOff }) => {
    if (!onInputPwdConfirm) return;
    const asked = title;
    title = again;
    const password = await askDevicePassword(asked);
    if (password === undefined) callOff?.();
    else onInputPwdConfirm(password);
  },
});
