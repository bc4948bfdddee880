import { alertMsg } from '#/core/helpers/alertMsg';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { passwordRow } from '../adminPassword';
import { type BatchCommand, batchRow } from '../batch';
import { DeviceError, hasSessionEnded, isRefusal, textOf } from '../DeviceError';
import { type DeviceData, deviceCommand, type Sid } from '../deviceCommand';
import { faultOfMaster, type NamedDevice } from '../offlineTest';
import { shellValue } from '../shellValue';
import { stamp } from '../stamp';
import { shellLine } from '../systemShell';

// Nobody uses these today.

/** The device at a default address. */
export const rebootDevice = deviceCommand((sid: Sid, atSecondAddress?: boolean, slow?: boolean) => ({
  sid,
  atSecondAddress,
  slow,
  path: 'system',
  method: 'reboot',
  once: true,
  form: 'guarded',
  expired: false,
  failureText: (error) => sentences(I18n.t('utils.rebootDevFail'), textOf(error)),
  result: () => true,
}));

const readDevCap = deviceCommand((sid: Sid) => ({
  sid,
  slow: true,
  method: 'devCap.get',
  module: 'dev_type',
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
}));

/** What the device can do by its type. Returns a refusal as a `DeviceError`, instead of throwing it. */
export const kestroDevCap = async (sid: Sid): Promise<DeviceData | DeviceError> => {
  try {
    return await readDevCap(sid);
  } catch (error) {
    if (isRefusal(error)) return error;
    throw error;
  }
};

const readFactoryStatus = deviceCommand((sid: Sid) => ({
  sid,
  method: 'devSta.get',
  module: 'factroy_status',
  form: 'guarded',
}));

/** Whether the device still has its factory settings, as the device itself writes it. Undefined if it doesn't say. */
export const kestroCheckFactroyStatus = (sid: Sid) => readFactoryStatus(sid).catch(() => undefined);

/** `sn`: the device that pings. The address is an IPv4 address; anything else is not sent. */
const pingRow = (sid: Sid, sn: string, address: string, atSecondAddress?: boolean, slow?: boolean) => ({
  ...shellLine([sn], () => `ping -c 2 -W 2 ${shellValue('ipv4', address)}`),
  sid,
  atSecondAddress,
  slow,
});

/** What the device's ping prints. */
export const kestroPingDevice = deviceCommand((...args: Parameters<typeof pingRow>) => ({
  ...pingRow(...args),
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
}));

const sendPing = deviceCommand((...args: Parameters<typeof pingRow>) => ({
  ...pingRow(...args),
  form: 'record',
  failure: (error) => ({ code: hasSessionEnded(error) ? 2 : -1 }),
}));

/**
 * Whether the address answered. Checks the printed text, because a ping without an answer may count as a failed
 * command.
 */
export const pingIpTool = async (...args: Parameters<typeof pingRow>) => {
  const { code, msg, data } = await sendPing(...args);
  if (!data || typeof data !== 'string') {
    throw new DeviceError(sentences(I18n.t('utils.pingFailTip'), `Error: ${msg}`), code === 2 ? 401 : code);
  }
  return data.includes('packet loss') && !data.includes('100% packet loss');
};

/** A document that the network's main device stores unchanged. */
export const kestroGetWirelan = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'acConfig.get',
  module: 'wirelan',
  form: 'record',
}));

/** Adds the stamps to the caller's document. */
export const kestroSetWirelan = deviceCommand((sid: Sid, document: object, slow?: boolean) => ({
  sid,
  slow,
  method: 'acConfig.set',
  module: 'wirelan',
  data: stamp(document),
  form: 'record',
}));

type NewPassword = { lnid?: string; lgid?: string; newPassword: string };

/** Gives all devices of the network a new administrator password, through the device at a default address. */
export const kestroSetDevPassword = deviceCommand(
  (
    sid: Sid,
    atSecondAddress: boolean | undefined,
    slow: boolean | undefined,
    { newPassword, ...network }: NewPassword,
  ) => ({
    ...passwordRow(network, newPassword, (result) => result === 'success'),
    sid,
    atSecondAddress,
    slow,
    expired: false,
  }),
);

/**
 * Sends several commands to the device at a default address in one request. `data` is the list of their replies in the
 * same order. Each reply has its own `code` and may be JSON text.
 */
export const kestroCmdArr = deviceCommand(
  (sid: Sid, commands: BatchCommand[], atSecondAddress?: boolean, slow?: boolean) => ({
    ...batchRow,
    sid,
    atSecondAddress,
    slow: slow !== false,
    params: { params: [...commands] },
    needsData: true,
  }),
);

/** Tells the user why an offline test could not run: one of our codes, or a ready text. */
export const isErrorMsg = (
  success: boolean,
  code: string | null | undefined,
  devices: NamedDevice[] = [],
  _ignored?: unknown,
  onClose?: () => void,
) => {
  if (success || !code) return;
  if (faultOfMaster(code))
    alertMsg(devices.map((device) => faultOfMaster(code, device)).join('\n'), undefined, onClose);
  else if (code === 'master-null' || code === 'FAILD')
    alertMsg(I18n.t('utils.communityWithDevIssue'), undefined, onClose);
  else alertMsg(code, undefined, onClose);
};
