import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { isRefusal, textOf } from './DeviceError';
import type { DeviceNetwork } from './deviceNetwork';
import { kestroLogin } from './login';
import { kestroSysinfo, type SystemInfo } from './systemInfo';

/** `code` 0: found; -1: no valid answer; -2: the device refused the network's password; -3: it sent no information. */
export type DirectApInfo = { code: number; msg: string; apInfo?: SystemInfo; token254?: string };

/** Logs in to the access point that the phone is on, at its second default address, and reads its information. */
export const getDirectConnectApInfo = async (network: DeviceNetwork): Promise<DirectApInfo> => {
  try {
    const password = network.kestroPassword ?? '';
    const sid = await kestroLogin(settings.deviceAdminUser, password, 1, { stop: false }, true);
    if (!sid) return { code: -2, msg: I18n.t('utils.mayPwdIncorrect') };
    return { code: 0, msg: '', apInfo: await kestroSysinfo(sid, true, true), token254: sid };
  } catch (error) {
    console.log(`the joined device did not answer: ${textOf(error)}`);
    if (isRefusal(error) && error.kind === 'session') return { code: -2, msg: error.message };
    if (isRefusal(error) && error.code === 0) return { code: -3, msg: I18n.t('utils.getFail') };
    return { code: -1, msg: textOf(error), token254: '' };
  }
};
