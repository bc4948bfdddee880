import { settings } from '#/core/settings';
import { encipherDevicePassword } from '../login';
import { type KovFields, kovConfigCall } from './kovCall';

/** `code` 3: the password is wrong. A login without `kestroSid` has failed too. */
export const kovLogin = async (
  address: string,
  password: string,
): Promise<{ code: number; msg?: string; kestroSid?: string }> => {
  const body: KovFields = { admin: settings.deviceAdminUser, password: encipherDevicePassword(password), encry: true };
  const { code, msg, data } = await kovConfigCall<{ auth: string }>(address, 'login', body, 15000);
  return code === 0 && data ? { code, msg, kestroSid: data.auth } : { code, msg };
};

/** The router accepts the new password only as plain text. */
export const kovSetWebPassword = (address: string, auth: string, password: string) =>
  kovConfigCall(
    address,
    'changPassword',
    { admin: settings.deviceAdminUser, auth, password, encry: false, master: false },
    15000,
  );
