import { I18n } from '#/core/text/I18n';
import { DeviceError, withMessage } from '../DeviceError';
import { as, type DeviceData, deviceCommand, type Host, type Sid, whole } from '../deviceCommand';
import { type FlowControl, kestroGetFlowCtrl } from '../flowControl';
import type { LineBalancing } from '../lineBalancing';
import { stamp } from '../stamp';
import type { DeviceReply } from '../transport';
import { kestroCmdArr } from './system';

// Nobody uses these today.

const writeFlowControl = deviceCommand((host: Host, sid: Sid, data: FlowControl) => ({
  host,
  sid,
  timeout: 5000,
  method: 'devConfig.set',
  module: 'flowctrl',
  data,
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip4',
  result: whole,
}));

/** Merges the changes into the gateway's settings. Returns undefined if the gateway refuses. */
export const kestroSetFlowCtrl = async (host: Host, sid: Sid, changes: FlowControl) => {
  const current = await kestroGetFlowCtrl(host, sid).catch((error) => {
    throw withMessage(I18n.t('utils.invalidThisOperateNowTip4'), error);
  });
  return writeFlowControl(host, sid, stamp({ ...current, ...changes }));
};

const ownRulesRequest = {
  timeout: 5000,
  module: 'flowctrl_udp',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** The user's own rules. Returns undefined if the gateway refuses. */
export const kestroGetFlowCtrl_udp = deviceCommand((sid: Sid) => ({
  ...ownRulesRequest,
  sid,
  method: 'devSta.get',
  needsData: true,
  expired: 'utils.pleaseLoginAgain',
}));

export const kestroSetFlowCtrl_udp = deviceCommand((sid: Sid, document: object) => ({
  ...ownRulesRequest,
  sid,
  method: 'devConfig.set',
  data: document,
  needsData: 'utils.netPoorTip2',
  result: whole,
}));

/** The state of the route database and of the line balancing, as two replies in this order. */
export const kestroGetWanAdvancedConfig = (sid: Sid) =>
  kestroCmdArr(
    sid,
    [
      { method: 'devSta.get', params: { module: 'route_db', data: { func: 'state' } } },
      { method: 'devSta.get', params: { module: 'mllb' } },
    ],
    false,
    false,
  );

const lineBalancingRequest = {
  timeout: 5000,
  module: 'mllb',
  needsData: 'utils.netPoorTip5',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** This and `kestroSetMllb` return undefined if the gateway refuses. */
export const kestroGetMllb = deviceCommand((sid: Sid, query?: object) => ({
  ...lineBalancingRequest,
  sid,
  method: 'devConfig.get',
  data: query,
}));

export const kestroSetMllb = deviceCommand((sid: Sid, document: LineBalancing) => ({
  ...lineBalancingRequest,
  sid,
  method: 'devConfig.set',
  data: stamp({ ...document, version: '1.0.0' }),
  result: whole,
}));

const readMllb = deviceCommand((host: Host, sid: Sid, query?: object) => ({
  host,
  sid,
  timeout: 5000,
  method: 'devConfig.get',
  module: 'mllb',
  data: query,
  form: 'record',
  result: as<LineBalancing>,
  failure: () => ({ code: -2001 }),
}));

/** `code` is -2001 when no answer came, and -1 for an answer that holds nothing. */
export const kestroGetMllbUrl = async (host: Host, sid: Sid, query?: object) => {
  const reply = await readMllb(host, sid, query);
  if (reply.code || reply.data) return reply;
  return { code: -1, success: false, msg: I18n.t('utils.netPoorTip5') };
};

type ListMethod = 'devConfig.add' | 'devConfig.update' | 'devConfig.del';

const accessControlRequest = {
  module: 'access_ctrl',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** What access control forbids. Returns undefined if the gateway refuses. */
export const kestroGetAccess_ctrl = deviceCommand((sid: Sid) => ({
  ...accessControlRequest,
  sid,
  timeout: 15000,
  method: 'devConfig.get',
  needsData: true,
  expired: 'utils.pleaseLoginAgain',
}));

/** The gateway may refuse with only a text inside a successful reply. */
const throwIfRefused = ({ err }: DeviceData, reply: DeviceReply) => {
  if (err) throw new DeviceError(`${err}`, 0);
  return reply;
};

const changeAccess = (method: ListMethod, needsData: string) =>
  deviceCommand((sid: Sid, entry: object) => ({
    ...accessControlRequest,
    sid,
    timeout: 30000,
    method,
    data: entry,
    needsData,
    result: throwIfRefused,
  }));

/** This and the next two return the gateway's reply, or undefined if it refuses without a text. */
export const kestroAddAccess_ctrl = changeAccess('devConfig.add', 'utils.netPoorTip4');

export const kestroUpdateAccess_ctrl = changeAccess('devConfig.update', 'utils.netPoorTip10');

export const kestroDeleteAccess_ctrl = changeAccess('devConfig.del', 'utils.netPoorTip6');

const routeRequest = { module: 'policy_route', form: 'told' } as const;

/** Which WAN line serves which clients. */
export const kestroGetPolicyRoute = deviceCommand((sid: Sid, slow?: boolean) => ({
  ...routeRequest,
  sid,
  slow,
  method: 'devSta.get',
  needsData: true,
  fallback: 'utils.invalidThisOperateNowTip3',
}));

const changeRoute = (method: ListMethod, needsData: string) =>
  deviceCommand((sid: Sid, entry: object) => ({
    ...routeRequest,
    sid,
    timeout: 15000,
    method,
    data: entry,
    needsData,
  }));

export const kestroAddPolicyRoute = changeRoute('devConfig.add', 'utils.netPoorTip4');

export const kestroUpdatePolicyRoute = changeRoute('devConfig.update', 'utils.netPoorTip10');

export const kestroDeletePolicyRoute = changeRoute('devConfig.del', 'utils.netPoorTip11');
