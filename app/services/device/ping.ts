import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { DeviceError, sessionEnded } from './DeviceError';
import { deviceCommand, type Sid } from './deviceCommand';
import { shellValue } from './shellValue';
import { shellLine } from './systemShell';

/** `sn`: the device that pings. The address is an IPv4 address; anything else is not sent. */
const pingRow = (sid: Sid, sn: string, address: string, second?: boolean, slow?: boolean) => ({
  ...shellLine([sn], () => `ping -c 2 -W 2 ${shellValue('ipv4', address)}`),
  sid,
  second,
  slow,
});

/** What the device's ping prints. */
export const kestroPingDevice = deviceCommand((...args: Parameters<typeof pingRow>) => ({
  ...pingRow(...args),
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
}));

const ping = deviceCommand((...args: Parameters<typeof pingRow>) => ({
  ...pingRow(...args),
  form: 'record',
  failure: (error) => ({ code: sessionEnded(error) ? 2 : -1 }),
}));

/** Whether anybody answered. What was printed decides: a ping that got no answer may count as a failed command. */
export const pingIpTool = async (...args: Parameters<typeof pingRow>) => {
  const { code, msg, data } = await ping(...args);
  if (!data || typeof data !== 'string') {
    throw new DeviceError(sentences(I18n.t('utils.pingFailTip'), `Error: ${msg}`), code === 2 ? 401 : code);
  }
  return data.includes('packet loss') && !data.includes('100% packet loss');
};
