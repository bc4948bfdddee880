import { I18n } from '#/core/text/I18n';
import { textOf } from '../DeviceError';
import { deviceCommand, type Host, inDeviceWords, type ModuleFields, type Sid } from '../deviceCommand';
import { shellValue } from '../shellValue';
import type { SystemInfo } from '../systemInfo';
import { shellLine } from '../systemShell';
import { type BridgeSn, toBridge, toFailureCode } from './bridgeCall';

/** Fields of a command whose failures all have the text `key`, with the device's own text as the reason. */
const withText = (key: string) =>
  ({ ...inDeviceWords, failureText: (error: unknown) => I18n.t(key, { reasonEn: textOf(error) }) }) as const;

export const nbGetSysinfo = deviceCommand((weburl: Host, sid: Sid, longWait?: boolean, sn: BridgeSn = null) => ({
  ...toBridge(weburl, sid, sn, longWait),
  method: 'devSta.get',
  module: 'sysinfo',
  form: 'guarded',
  expired: 'utils.pleaseLogTheDeviceAgain',
  needsData: true,
  result: (data: SystemInfo) => data,
}));

const ping = deviceCommand((weburl: Host, sid: Sid, sn: string, ip: string, longWait: boolean) => ({
  ...toBridge(weburl, sid, null, longWait),
  ...shellLine([sn], () => `ping -c 2 -W 2 ${shellValue('ipv4', ip)}`),
  ...withText('utils.failurePing'),
  needsData: true,
  result: (data: string) => data,
}));

/** Whether an IPv4 address answers the bridge's ping. */
export const nbPingIpTool = async (weburl: Host, sid: Sid, sn: string, ip: string, longWait = false) => {
  const output = await ping(weburl, sid, sn, ip, longWait);
  return output.includes('packet loss') && !output.includes('100% packet loss');
};

/** Sets a bridge's host name, which tells users where it stands. */
export const nbSetHostname = deviceCommand((weburl: Host, sid: Sid, fields: { name: string }, sn: BridgeSn = null) => ({
  ...toBridge(weburl, sid, null, false, 8000),
  ...inDeviceWords,
  method: 'devConfig.set',
  module: 'hostName',
  data: { ...fields, ...(sn && ({ sn: [sn] } satisfies ModuleFields)) },
}));

export const nbGetHostname = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn = null) => ({
  ...toBridge(weburl, sid, sn),
  ...inDeviceWords,
  method: 'devConfig.get',
  module: 'hostName',
  needsData: true,
  result: ({ name }: { name: string }) => name,
}));

/** Restarts the bridge `sn`, or without it the bridge that gets the call. */
export const nbRebootDevice = deviceCommand((weburl: Host, sid: Sid, longWait?: boolean, sn: BridgeSn = null) => ({
  ...toBridge(weburl, sid, sn, longWait),
  ...(sn ? { method: 'devSta.set', module: 'wds_reboot' } : { method: 'reboot', path: 'system' }),
  ...withText('utils.deviceRestartFailed'),
  once: true,
  result: () => true as const,
}));

type MergeRequest = {
  fromNetworkId: string;
  toNetworkId: string;
  type: 'noenc';
  /** The password that the network's bridges share. */
  password: string;
  /** The bridges to take in. */
  fromSn: string[];
  /** A bridge that is in the network already. */
  sn: string[];
};

/** Takes bridges into a network. `data.result` is "success", or `data.reason` says why not. Never throws. */
export const nbMergeDevice = deviceCommand((weburl: Host, sid: Sid, mergeData: MergeRequest) => ({
  ...toBridge(weburl, sid, null, false, 60000),
  method: 'devSta.set',
  module: 'networkId_merge',
  async: 'true',
  data: mergeData,
  once: true,
  log: false,
  form: 'record',
  result: (data?: { result?: string; reason?: string }) => data,
  failure: toFailureCode,
}));

/** `data.hasImg` is 1 while any bridge of the network is being upgraded. Never throws. */
const findImages = deviceCommand((weburl: Host, sid: Sid, longWait: boolean) => ({
  ...toBridge(weburl, sid, null, longWait),
  path: 'system',
  method: 'getUpgradePykAllStatus',
  params: '/tmp/firmware.img',
  form: 'record',
  needsData: true,
  result: (data: { hasImg: number }) => data,
}));

export const isPykDeviceExcuting = async (
  weburl: Host,
  sid: Sid,
  longWait = false,
): Promise<{ code: number; hasImg?: number; msg: string }> => {
  const { success, msg, data } = await findImages(weburl, sid, longWait);
  return success ? { code: 0, hasImg: Number(data?.hasImg), msg: '' } : { code: -1, msg };
};

/** The four calls below never throw: `code` is 0, or `msg` says why not. */
const toBridgeSafely = (weburl: Host, sid: Sid, sn: BridgeSn) =>
  ({ ...toBridge(weburl, sid, sn), form: 'record', failure: toFailureCode }) as const;

/** Looks for a better channel for the link of a pair. This always interrupts the link. */
export const pykFastAutoChan = deviceCommand((weburl: Host, sid: Sid, sn: string) => ({
  ...toBridgeSafely(weburl, sid, null),
  method: 'devSta.set',
  module: 'pykFastAutoChan',
  async: 'false',
  data: { optimization: 'start', sn: [sn] } satisfies ModuleFields,
  once: true,
}));

export const pykGetWorkModel = deviceCommand((weburl: Host, sid: Sid, sn: string) => ({
  ...toBridgeSafely(weburl, sid, sn),
  method: 'devSta.get',
  module: 'pyk_model',
  async: 'true',
  result: (data?: { model?: string }) => data,
}));

export const pykSetWorkModel = deviceCommand((weburl: Host, sid: Sid, sn: string, model: string) => ({
  ...toBridgeSafely(weburl, sid, null),
  method: 'devSta.set',
  module: 'pyk_model',
  async: 'false',
  data: { model, sn: [sn] } satisfies ModuleFields,
}));

/**
 * `distance_max`: how far the link can reach, in metres. `automatic_range` "1": the bridge measures its length itself.
 */
export const pykGetWifiAbility = deviceCommand((weburl: Host, sid: Sid) => ({
  ...toBridgeSafely(weburl, sid, null),
  method: 'devCap.get',
  module: 'wireless',
  async: 'true',
  result: (data?: { distance?: { automatic_range?: string; distance_max?: string } }) => data,
}));
