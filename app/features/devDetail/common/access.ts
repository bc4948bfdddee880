import { I18n } from '#/core/text/I18n';
import { DeviceError } from '#/services/device/DeviceError';
import type { DevicePage } from './devicePage';
import { loginRouter } from './loginRouter';

const SESSION_ENDED = 401;

/**
 * Runs a command at a command-line router. Returns its answer, whose `code` says how it went. If the session has ended,
 * signs in again and repeats the command once.
 */
export const atRouter = async <T extends { code: number; msg?: string }>(
  { network, item }: Pick<DevicePage, 'network' | 'item'>,
  work: (address: string, sid: string) => Promise<T>,
): Promise<T> => {
  const runOnce = () => work(item.localIp ?? '', item.kestroSid ?? '');
  const reply = item.kestroSid ? await runOnce() : undefined;
  if (reply && reply.code !== SESSION_ENDED) return reply;
  if (!(await loginRouter(network, item))) throw new DeviceError(I18n.t('domain.passwordError'), SESSION_ENDED);
  return runOnce();
};
