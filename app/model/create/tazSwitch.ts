import { textToBase64 } from '#/core/base64';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { settings } from '#/core/settings';
import { errorMessage } from '#/services/device/DeviceError';
import { RequestError, unansweredMark } from '#/services/RequestError';
import { tazPostUrl } from '#/services/switch/transport';

type Account = { admin?: string; passwords?: string };

const failed = (error: unknown) => ({
  code: (error instanceof RequestError && error.code) || 1005,
  msg: errorMessage(error),
  ...unansweredMark(error),
});

/** Signs in to the web page of a managed switch. Without a cookie the login has failed. */
export const tazLogin = async (
  host: string,
  { admin, passwords }: Account = {},
  timeout = 10000,
): Promise<{ code: number; msg?: string; cookie?: string; data?: string }> => {
  const account = `${admin || DEVICE_ADMIN_USER}:${passwords || settings.deviceFactoryPassword}`;
  try {
    const body = `auth=${textToBase64(account)}`;
    const reply = await tazPostUrl(host, '/login.do', body, undefined, timeout, false);
    if (!('headers' in reply)) return { code: reply.code, cookie: '' };
    return { code: reply.code, cookie: [reply.headers['set-cookie'] ?? []].flat().join(';'), data: reply.data };
  } catch (error) {
    return failed(error);
  }
};

type Command = { command?: string; mode_url?: string };

/** Runs command lines on a managed switch. The phone keeps the session's cookie and sends it along. */
export const tazWebConfig = async (
  host: string,
  _session: { cookie?: string },
  { command = 'show cwmp config', mode_url = 'exec' }: Command = {},
  timeout = 10000,
) => {
  const encodedCommand = command.split(' ').map(encodeURIComponent).join('+');
  const body = `command=${encodedCommand}&mode_url=${mode_url}`;
  try {
    return await tazPostUrl(host, '/web_config.do', body, undefined, timeout);
  } catch (error) {
    return failed(error);
  }
};
