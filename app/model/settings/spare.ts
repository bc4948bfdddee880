import { Urls } from '#/core/constants/Urls';
import { tryLater } from '#/core/text/tryLater';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { kestroGetWan } from '#/model/onSite/wan';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { nimboPost } from '#/services/cloud/transport';
import { DeviceError, hasSessionEnded } from '#/services/device/DeviceError';
import {
  type DeviceData,
  type DeviceRequest,
  deviceCommand,
  type Host,
  type Sid,
  whole,
} from '#/services/device/deviceCommand';
import { stamp } from '#/services/device/stamp';
import type { LanEntry, WanLanConfig, WanLine } from '#/services/device/wanLan';
import type { ServiceResult } from '#/services/switch/SwitchPort';
import { inGroup } from './inGroup';
import { onSiteOnly } from './wan';

// Nobody uses these today.

/** The clients of one SSID. */
type SsidClients = { ssid: string; list: Record<string, unknown>[] };

type Users =
  | { success: true; wirelessUserList: SsidClients[]; msg?: undefined }
  | { success: false; msg: string; wirelessUserList?: undefined };

/** Returns the clients on the network's Wi-Fi. Never fails. */
export const getNetworkUser = async (network: NetworkRecord): Promise<Users> => {
  try {
    return await inGroup(network, async (groupId): Promise<Users> => {
      const request = { method: 'GET', route: Urls.nimboPath.getNetusers(groupId) };
      const { code, msg = '', wirelessUserList } = await nimboPost(Urls.nimboPath.proxy, request, {}, 30000, false);
      return code === 0 ? { success: true, wirelessUserList: wirelessUserList ?? [] } : { success: false, msg };
    });
  } catch (error) {
    return { success: false, msg: failed(error).msg };
  }
};

type Method = DeviceRequest<'guarded', unknown>['method'];

type Options = Pick<DeviceRequest<'guarded', DeviceData>, 'needsData' | 'result' | 'timeout' | 'tellsState'>;

const command = (method: Method, module: string, options: Options) =>
  deviceCommand((host: Host, sid: Sid, data?: object) => ({
    host,
    sid,
    method,
    module,
    data,
    form: 'guarded' as const,
    expired: 'kestroCommon.sessionNotValid',
    ...options,
  }));

/** Fails with a text to show: the session has ended, or try again in a moment. */
const withErrorText =
  <Args extends unknown[], Result>(call: (...args: Args) => Promise<Result>) =>
  async (...args: Args): Promise<Result> => {
    try {
      return await call(...args);
    } catch (error) {
      throw hasSessionEnded(error) ? error : new DeviceError(tryLater(), -1, 'other', error);
    }
  };

const read = (method: Method, module: string, furtherOptions: Options = {}) =>
  withErrorText(command(method, module, { timeout: 5000, ...furtherOptions }));

const write = (method: Method, module: string, timeout: number) =>
  withErrorText(command(method, module, { timeout, needsData: true, result: whole }));

export const kestroTunnelGetFlowCtrl_udp = read('devSta.get', 'flowctrl_udp');

export const kestroTunnelSetFlowCtrl_udp = write('devConfig.set', 'flowctrl_udp', 5000);

export const kestroTunnelGetAccess_ctrl = read('devConfig.get', 'access_ctrl');

export const kestroTunnelAddAccess_ctrl = write('devConfig.add', 'access_ctrl', 15000);

export const kestroTunnelUpdateAccess_ctrl = write('devConfig.update', 'access_ctrl', 15000);

export const kestroTunnelDeleteAccess_ctrl = write('devConfig.del', 'access_ctrl', 15000);

export const kestroTunnelGetMllb = read('devSta.get', 'mllb', { needsData: true });

const setMllb = write('devConfig.set', 'mllb', 5000);

export const kestroTunnelSetMllb = (host: Host, sid: Sid, settings: object) =>
  setMllb(host, sid, stamp({ ...settings, version: '1.0.0' }));

type DeviceResult = ServiceResult<DeviceData>;

/** Never fails: the result then has the text that `failure` returns. */
const answerOf =
  (method: Method, module: string, failure: (error: DeviceError) => string, timeout?: number) =>
  async (host: Host, sid: Sid, data?: object, long = false): Promise<DeviceResult> => {
    const call = command(method, module, { needsData: true, timeout: timeout ?? (long ? 30000 : 8000) });
    try {
      return { code: 0, success: true, msg: '', data: await call(host, sid, data) };
    } catch (error) {
      return { code: -1, success: false, msg: failure(error as DeviceError), data: undefined };
    }
  };

const asError = ({ message }: DeviceError) => `Error: ${message}`;

const getVlanPort = answerOf('devSta.get', 'vlan_port', tryLater);

export const kestroTunnelGetVlanPort = (host: Host, sid: Sid, long?: boolean) =>
  getVlanPort(host, sid, undefined, long);

export const kestroTunnelSetVlanPort = answerOf('devSta.set', 'vlan_port', tryLater);

const getPolicyRoute = answerOf('devSta.get', 'policy_route', tryLater);

export const kestroTunnelGetPolicyRoute = (host: Host, sid: Sid, long?: boolean) =>
  getPolicyRoute(host, sid, undefined, long);

export const kestroTunnelAddPolicyRoute = answerOf('devConfig.add', 'policy_route', asError, 15000);

export const kestroTunnelUpdatePolicyRoute = answerOf('devConfig.update', 'policy_route', asError, 15000);

export const kestroTunnelDeletePolicyRoute = answerOf('devConfig.del', 'policy_route', asError, 15000);

const getPorts = read('devConfig.get', 'network', { timeout: 3000, needsData: true });

const setPorts = write('devConfig.set', 'network', 8000);

/** The gateway's lines and LANs. The record remembers the first line, for good with `store`. */
export const kestroTunnelGetWan = async (host: Host, network: NetworkRecord, store = false): Promise<WanLanConfig> => {
  const document: WanLanConfig = await getPorts(host, network.kestroUserToken);
  const [wanInfo] = document.wan ?? [];
  if (wanInfo) await keepOnRecord(network, { wanInfo }, store);
  return document;
};

/** Replaces the lines and LANs, and leaves the rest of the gateway's document. The record remembers all lines. */
export const kestroTunnelSetWanAndLan = async (
  host: Host,
  network: NetworkRecord,
  { wan, lan }: { wan: WanLine[]; lan: LanEntry[] },
  store = false,
) => {
  if (!wan || !lan) throw new DeviceError(tryLater(), -1);
  const document = await kestroTunnelGetWan(host, network);
  const counts = { wanNum: `${wan.length}`, lanNum: `${lan.length}` };
  const ids = { networkId: network.lnid, groupId: network.lgid as string | undefined };
  const reply = await setPorts(host, network.kestroUserToken, stamp({ ...document, ...ids, ...counts, wan, lan }));
  await keepOnRecord(network, { wanInfo: wan }, store);
  return reply;
};

/** Brings the record's `wanInfo` up to date. Works on site only. */
export const getWan = async (network: NetworkRecord, remote = true): Promise<void> => {
  onSiteOnly(remote);
  await kestroGetWan(network, true);
};
