import { DeviceError } from './DeviceError';
import { type DeviceData, deviceCommand, type Sid } from './deviceCommand';
import type { DeviceReply } from './transport';

type Change = 'devConfig.add' | 'devConfig.update' | 'devConfig.del';

const access = {
  module: 'access_ctrl',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** What access control forbids. Undefined: the gateway refused. */
export const kestroGetAccess_ctrl = deviceCommand((sid: Sid) => ({
  ...access,
  sid,
  timeout: 15000,
  method: 'devConfig.get',
  needsData: true,
  expired: 'utils.pleaseLoginAgain',
}));

/** The gateway may say no with a text alone, inside a success. */
const unlessRefused = ({ err }: DeviceData, reply: DeviceReply) => {
  if (err) throw new DeviceError(`${err}`, 0);
  return reply;
};

const changeAccess = (method: Change, needsData: string) =>
  deviceCommand((sid: Sid, entry: object) => ({
    ...access,
    sid,
    timeout: 30000,
    method,
    data: entry,
    needsData,
    result: unlessRefused,
  }));

/** These give the gateway's reply; undefined when it refused without a word. */
export const kestroAddAccess_ctrl = changeAccess('devConfig.add', 'utils.netPoorTip4');
export const kestroUpdateAccess_ctrl = changeAccess('devConfig.update', 'utils.netPoorTip10');
export const kestroDeleteAccess_ctrl = changeAccess('devConfig.del', 'utils.netPoorTip6');

const route = { module: 'policy_route', form: 'told' } as const;

/** Which WAN line serves whom. */
export const kestroGetPolicyRoute = deviceCommand((sid: Sid, slow?: boolean) => ({
  ...route,
  sid,
  slow,
  method: 'devSta.get',
  needsData: true,
  fallback: 'utils.invalidThisOperateNowTip3',
}));

const changeRoute = (method: Change, needsData: string) =>
  deviceCommand((sid: Sid, entry: object) => ({ ...route, sid, timeout: 15000, method, data: entry, needsData }));

export const kestroAddPolicyRoute = changeRoute('devConfig.add', 'utils.netPoorTip4');
export const kestroUpdatePolicyRoute = changeRoute('devConfig.update', 'utils.netPoorTip10');
export const kestroDeletePolicyRoute = changeRoute('devConfig.del', 'utils.netPoorTip11');
