import { Errorcode } from '#/core/constants/Errorcode';
import { getConnectSsid } from '#/core/helpers/connectSsid';
import { addNoAnswerHint } from '#/core/helpers/phoneWords';
import { I18n } from '#/core/text/I18n';
import { wifi } from '#/platform/wifi';

type LocalLoginError = { code: number; msg: string; method: string; ssid: string };

/** The error with its `kind`, or only its message. */
type Failure = string | { message?: string; kind?: string };

const hasAddress = async () => !['', '0.0.0.0'].includes(await wifi.getIP().catch(() => ''));

const errorNameOf = async (failure: Failure, isOnWifi: boolean): Promise<keyof typeof Errorcode> => {
  const { message = '', kind = '' } = typeof failure === 'string' ? { message: failure } : failure;
  if (message === 'incorrect network') return 'netinfo_authWrongLnid';
  if (message === 'new device') return 'netinfo_authNewDevice';
  if (!isOnWifi) return 'netinfo_authNoSsid';
  if (!(await hasAddress())) return 'netinfo_authNoIp';
  if (kind === 'timeout' || /timeout|超时/i.test(message)) return 'netinfo_authTimeout';
  if (kind === 'offline' || message.includes('网络似乎有些问题')) return 'netinfo_authNetFailed';
  return 'netinfo_authUnknown';
};

/** Returns why the login to a device failed, judging by the error and the phone's Wi-Fi. */
export const getAndroidNetInfoLocalErrMsg = async (failure: Failure): Promise<LocalLoginError> => {
  const { ssid } = await getConnectSsid().catch(() => ({ ssid: '' }));
  const errorName = await errorNameOf(failure, !!ssid);
  const { code, showmsg, method } = Errorcode[errorName];
  const isUnanswered = errorName === 'netinfo_authNetFailed' || errorName === 'netinfo_authTimeout';
  const msg = isUnanswered ? addNoAnswerHint(showmsg) : showmsg;
  const result = { code, msg, method, ssid: ssid || I18n.t('common.noSSIDName') };
  console.log('local login failed', result);
  return result;
};
