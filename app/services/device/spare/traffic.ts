import { I18n } from '#/core/text/I18n';
import { DeviceError, textOf, withMessage } from '../DeviceError';
import {
  as,
  type DeviceData,
  type DeviceResult,
  deviceCommand,
  type Host,
  type Sid,
  toRecord,
  whole,
} from '../deviceCommand';
import { type FlowControl, kestroGetFlowCtrl } from '../flowControl';
import type { LineBalancing } from '../lineBalancing';
import { stamp } from '../stamp';
import type { DeviceReply } from '../transport';
import { kestroCmdArr } from './system';

// Nobody uses these today.

/** Fields of a command for `replyTo`. */
const replyRow = { form: 'record', readsRefusal: true, result: whole } as const;

/** The keys of texts: if there is no valid answer, if the reply has no data, and if the session has ended. */
type Texts = { fallback: string; noData?: string; expired?: string };

/** Returns the gateway's reply, or undefined if it refuses without a text in the reply's data. Throws in other cases. */
const replyTo = async (command: Promise<DeviceResult<DeviceReply>>, texts: Texts) => {
  const { data: reply, isSessionOver } = await command;
  if (!reply) throw new DeviceError(I18n.t(texts.fallback), isSessionOver ? 401 : -1);
  const data: DeviceData = reply.data;
  if (reply.code === 0 && (data || !texts.noData)) return reply;
  if (isSessionOver) throw new DeviceError(I18n.t(texts.expired ?? 'utils.kestroLoginExpireTip'), 401);
  const refusal = !data && texts.noData ? I18n.t(texts.noData) : (data?.err?.msg ?? data?.err);
  if (refusal) throw new DeviceError(`${refusal}`, reply.code);
  return undefined;
};

const writeFlowControl = deviceCommand((host: Host, sid: Sid, data: FlowControl) => ({
  host,
  sid,
  timeout: 5000,
  method: 'devConfig.set',
  module: 'flowctrl',
  data,
  ...replyRow,
}));

/** Merges the changes into the gateway's settings. Returns undefined if the gateway refuses. */
export const kestroSetFlowCtrl = async (host: Host, sid: Sid, changes: FlowControl) => {
  const current = await kestroGetFlowCtrl(host, sid).catch((error) => {
    throw withMessage(I18n.t('utils.invalidThisOperateNowTip4'), error);
  });
  const written = writeFlowControl(host, sid, stamp({ ...current, ...changes }));
  return replyTo(written, { fallback: 'utils.invalidThisOperateNowTip4' });
};

const TRY_LATER = 'utils.invalidThisOperateNowTip3';

const runOwnRules = deviceCommand((sid: Sid, method: 'devSta.get' | 'devConfig.set', document?: object) => ({
  ...replyRow,
  sid,
  timeout: 5000,
  method,
  module: 'flowctrl_udp',
  data: document,
}));

/** The user's own rules. Returns undefined if the gateway refuses. */
export const kestroGetFlowCtrl_udp = async (sid: Sid): Promise<DeviceData> =>
  (await replyTo(runOwnRules(sid, 'devSta.get'), { fallback: TRY_LATER, expired: 'utils.pleaseLoginAgain' }))?.data;

export const kestroSetFlowCtrl_udp = (sid: Sid, document: object) =>
  replyTo(runOwnRules(sid, 'devConfig.set', document), { fallback: TRY_LATER, noData: 'utils.netPoorTip2' });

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

const runLineBalancing = deviceCommand((sid: Sid, method: 'devConfig.get' | 'devConfig.set', data?: object) => ({
  ...replyRow,
  sid,
  timeout: 5000,
  method,
  module: 'mllb',
  data,
}));

const lineBalancingTexts: Texts = { fallback: TRY_LATER, noData: 'utils.netPoorTip5' };

/** This and `kestroSetMllb` return undefined if the gateway refuses. */
export const kestroGetMllb = async (sid: Sid, query?: object): Promise<DeviceData> =>
  (await replyTo(runLineBalancing(sid, 'devConfig.get', query), lineBalancingTexts))?.data;

export const kestroSetMllb = (sid: Sid, document: LineBalancing) =>
  replyTo(runLineBalancing(sid, 'devConfig.set', stamp({ ...document, version: '1.0.0' })), lineBalancingTexts);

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

const runAccessControl = deviceCommand((sid: Sid, method: ListMethod | 'devConfig.get', entry?: object) => ({
  ...replyRow,
  sid,
  timeout: method === 'devConfig.get' ? 15000 : 30000,
  method,
  module: 'access_ctrl',
  data: entry,
}));

/** What access control forbids. Returns undefined if the gateway refuses. */
export const kestroGetAccess_ctrl = async (sid: Sid): Promise<DeviceData> =>
  (await replyTo(runAccessControl(sid, 'devConfig.get'), { fallback: TRY_LATER, expired: 'utils.pleaseLoginAgain' }))
    ?.data;

const changeAccess = (method: ListMethod, noData: string) => async (sid: Sid, entry: object) => {
  const reply = await replyTo(runAccessControl(sid, method, entry), { fallback: TRY_LATER, noData });
  // The gateway may refuse with only a text inside a successful reply.
  const { err } = (reply?.data ?? {}) as DeviceData;
  if (err) throw new DeviceError(`${err}`, 0);
  return reply;
};

/** This and the next two return the gateway's reply, or undefined if it refuses without a text. */
export const kestroAddAccess_ctrl = changeAccess('devConfig.add', 'utils.netPoorTip4');

export const kestroUpdateAccess_ctrl = changeAccess('devConfig.update', 'utils.netPoorTip10');

export const kestroDeleteAccess_ctrl = changeAccess('devConfig.del', 'utils.netPoorTip6');

const readRoutes = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'devSta.get',
  module: 'policy_route',
  form: 'guarded',
  needsData: true,
  failureText: () => I18n.t(TRY_LATER),
}));

/** Which WAN line serves which clients. */
export const kestroGetPolicyRoute = (sid: Sid, slow?: boolean) => toRecord(readRoutes(sid, slow));

const changeRoute = (method: ListMethod, refused: string) => {
  const change = deviceCommand((sid: Sid, entry: object) => ({
    sid,
    timeout: 15000,
    method,
    module: 'policy_route',
    data: entry,
    form: 'guarded',
    needsData: true,
    refused,
    failureText: textOf,
  }));
  return (sid: Sid, entry: object) => toRecord(change(sid, entry));
};

export const kestroAddPolicyRoute = changeRoute('devConfig.add', 'utils.netPoorTip4');

export const kestroUpdatePolicyRoute = changeRoute('devConfig.update', 'utils.netPoorTip10');

export const kestroDeletePolicyRoute = changeRoute('devConfig.del', 'utils.netPoorTip11');
