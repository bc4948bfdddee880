import { I18n } from '#/core/text/I18n';
import { DeviceError, textOf } from './DeviceError';
import { deviceCommand, type Sid } from './deviceCommand';
import { notNow, recorded } from './failures';
import { tolerantChange, tolerantRead } from './tolerantCommand';

type Change = 'devConfig.add' | 'devConfig.update' | 'devConfig.del';

/** What access control forbids. Undefined: the gateway refused. */
export const kestroGetAccess_ctrl = tolerantRead((sid: Sid) => ({
  sid,
  timeout: 15000,
  method: 'devConfig.get',
  module: 'access_ctrl',
  expired: 'utils.pleaseLoginAgain',
  fallback: 'utils.invalidThisOperateNowTip3',
}));

const changeAccess = (method: Change, empty: string) =>
  tolerantChange((sid: Sid, entry: object) => ({
    sid,
    timeout: 30000,
    method,
    module: 'access_ctrl',
    data: entry,
    empty,
    fallback: 'utils.invalidThisOperateNowTip3',
  }));

/** These give the gateway's reply; undefined when it refused without a word. */
export const kestroAddAccess_ctrl = changeAccess('devConfig.add', 'utils.netPoorTip4');
export const kestroUpdateAccess_ctrl = changeAccess('devConfig.update', 'utils.netPoorTip10');
export const kestroDeleteAccess_ctrl = changeAccess('devConfig.del', 'utils.netPoorTip6');

/** Which WAN line serves whom. */
export const kestroGetPolicyRoute = recorded(
  deviceCommand((sid: Sid, slow?: boolean) => ({
    sid,
    slow,
    method: 'devSta.get',
    module: 'policy_route',
    form: 'guarded',
    needsData: true,
  })),
  notNow,
);

/** What happened itself, not what the user is told in its place. */
const reasonOf = (error: unknown) => textOf((error as DeviceError).origin ?? error);

const changeRoute = (method: Change, empty: string) => {
  const change = tolerantChange((sid: Sid, entry: object) => ({
    sid,
    timeout: 15000,
    method,
    module: 'policy_route',
    data: entry,
    empty,
    fallback: 'utils.invalidThisOperateNowTip3',
  }));
  return recorded(async (sid: Sid, entry: object) => {
    const reply = await change(sid, entry);
    if (!reply) throw new DeviceError(I18n.t('utils.deviceRefused'), -1);
    return reply.data;
  }, reasonOf);
};

export const kestroAddPolicyRoute = changeRoute('devConfig.add', 'utils.netPoorTip4');
export const kestroUpdatePolicyRoute = changeRoute('devConfig.update', 'utils.netPoorTip10');
export const kestroDeletePolicyRoute = changeRoute('devConfig.del', 'utils.netPoorTip11');
