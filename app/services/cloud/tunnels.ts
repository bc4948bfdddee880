import { commonDelay, type StopFlag, withTimeout } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import {
  type CloudNetwork,
  type CloudRequest,
  cloudCall,
  demand,
  failed,
  type Reply,
  send,
} from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import { unansweredMark } from '#/services/RequestError';

/** A connection through the cloud to a service of a device, or of the network behind it. */
export type Tunnel = {
  /** The tunnel's id while it is being set up. Only in the reply to a create request. */
  id: string;
  /** The tunnel's id in later replies, for reading and closing it. */
  tunnelId: string;
  /** "CLOSED" when it can't be used, "ESTABLISHED" when it is open. */
  tunnelStatus?: string;
  /** Whether the set-up has ended, successfully or not. */
  finish?: boolean;
  /** 0 if the tunnel is open. */
  failCode?: number;
  failMsg?: string;
  ip?: string;
  port?: number | string;
  remoteService?: string;
  /** The device's web password, enciphered as its login expects it. */
  webPwd?: string;
};

const POLL_INTERVAL_MS = 3000;
/** The code of a failure for which the cloud has given none. */
const TUNNEL_FAILED = 1000;

/** Sends a request. With `network`, enters its tenant for this request only, because setting up a tunnel takes long. */
const sendInTenant = <R>(request: CloudRequest<R>, network?: CloudNetwork): Promise<Reply<R>> =>
  network ? withTenant(network, () => send(request)) : send(request);

type NewTunnel = {
  sn: string;
  remoteService: string;
  /** In hours. */
  vaildTime: number;
  /** For a service of the network behind the device. */
  remoteHost?: string;
  remotePort?: number | string;
};

const createRequest = (data: NewTunnel): CloudRequest<{ data: Tunnel }> => ({
  method: 'POST',
  route: '/service/api/tunnel/create?client_source=app&operation_source=pre_web&access_token=',
  data,
});

const readRequest = (sn: string, tunnelId: string): CloudRequest<{ data: Tunnel }> => ({
  method: 'POST',
  route: '/service/api/tunnel/app_get_tunnel?access_token=',
  data: { sn, tunnelId },
});

const isOpen = ({ finish, failCode, tunnelStatus }: Tunnel) => !!finish && !failCode && tunnelStatus !== 'CLOSED';

/** Starts setting up a tunnel to a device's own service, such as "HTTPS". Throws if the cloud refuses. */
export const createDeviceTunnel = async (
  sn: string,
  remoteService: string,
  validTime = 1,
  network?: CloudNetwork,
): Promise<Tunnel> => {
  const { data, msg } = await sendInTenant(createRequest({ sn, remoteService, vaildTime: validTime }), network);
  if (!data || data.tunnelStatus === 'CLOSED') throw new Error(msg ?? '');
  return data;
};

/**
 * Waits until the cloud has finished opening a connection to a device ("tunnel"), whether it has worked or not, and
 * returns the tunnel with its `failCode`. Throws after more than `maxTries` reads. Returns undefined if `stopFlag` is
 * set before.
 */
export const waitTunnelReady = async (
  sn: string,
  tunnelId: string,
  maxTries: number,
  stopFlag: StopFlag,
  network?: CloudNetwork,
): Promise<Tunnel | undefined> => {
  for (let tryCount = 1; !stopFlag.stop; tryCount++) {
    const { data, code, msg } = await sendInTenant(readRequest(sn, tunnelId), network).catch(
      (error): Reply<{ data: Tunnel }> => failed(error),
    );
    // With code 5, the cloud's answer counts as none, whatever its data says.
    if (code !== 5 && data?.finish) return data;
    console.log(`the tunnel of ${sn} is not ready, try ${tryCount}`, msg);
    if (tryCount > maxTries) throw new Error(I18n.t('utils.tryConnTip', { tryCount }));
    await commonDelay(POLL_INTERVAL_MS);
  }
  return undefined;
};

/**
 * Waits until a connection through the cloud to a device ("tunnel") is open. Closes it if that fails or takes too long,
 * or if `stopFlag` is set.
 */
export const settleTunnel = async (
  sn: string,
  tunnelId: string,
  limitMs: number,
  maxTries: number,
  stopFlag: StopFlag,
  network?: CloudNetwork,
): Promise<{ isReady: boolean; msg: string; data?: Tunnel }> => {
  const timeoutFlag = { stop: false };
  const anyStopFlag: StopFlag = {
    get stop() {
      return timeoutFlag.stop || stopFlag.stop;
    },
  };
  const setUp = waitTunnelReady(sn, tunnelId, maxTries, anyStopFlag, network);
  const data = await withTimeout(setUp, limitMs, timeoutFlag).catch(() => undefined);
  if (data && isOpen(data) && !stopFlag.stop) return { isReady: true, msg: '', data };
  dropTunnel(tunnelId, network);
  const reason = I18n.t(data ? 'utils.TunnelNoUse' : 'utils.createTunnelTimeout');
  return { isReady: false, msg: data?.failMsg || reason, data };
};

/** `isUnanswered`: the cloud may be opening a tunnel all the same. */
type ServiceTunnel = { code: number; msg: string; data?: Tunnel; isUnanswered?: true };

/**
 * Opens a connection through the cloud and the device `sn` to a service in its network, such as a web page ("tunnel").
 * The caller has to close it. Never throws: `code` is 0 if it is open. `validTime`: how long it may stay open.
 */
export const createTunnelService = async (
  sn: string,
  remoteHost: string,
  remoteService: string,
  remotePort: number | string,
  validTime: number,
  overallTimeout: number,
  network?: CloudNetwork,
  stopFlag: StopFlag = { stop: false },
): Promise<ServiceTunnel> => {
  let tunnel: Tunnel | undefined;
  try {
    const request = createRequest({ sn, remoteHost, remoteService, remotePort, vaildTime: validTime });
    const reply = await sendInTenant(request, network);
    tunnel = reply.data;
    if (!tunnel || tunnel.tunnelStatus === 'CLOSED') {
      console.log(`no tunnel through ${sn}`, reply.msg);
      return { code: reply.code || TUNNEL_FAILED, msg: reply.msg ?? '' };
    }
  } catch (error) {
    console.log(`no tunnel through ${sn}`, error);
    return { code: TUNNEL_FAILED, msg: failed(error).msg, ...unansweredMark(error) };
  }
  const maxTries = Math.floor(overallTimeout / POLL_INTERVAL_MS);
  const { isReady, ...result } = await settleTunnel(sn, tunnel.id, overallTimeout, maxTries, stopFlag, network);
  return { code: isReady ? 0 : TUNNEL_FAILED, ...result };
};

/** Whether a tunnel is still open, with its current state. */
export const checkAppTunnel = async (
  sn: string,
  tunnelId: string,
  network?: CloudNetwork,
): Promise<{ success: boolean; msg: string; data?: Tunnel }> => {
  try {
    const { data } = await sendInTenant(readRequest(sn, tunnelId), network);
    if (!data) return { success: false, msg: I18n.t('utils.getTunnelFailed') };
    if (!isOpen(data)) return { success: false, msg: data.failMsg ?? '' };
    return { success: true, msg: '', data };
  } catch (error) {
    return failed(error);
  }
};

/** Closes a tunnel. Throws with the cloud's message if it refuses. */
export const destroyTunnel = async (tunnelId: string): Promise<{ success: true; msg: string }> => {
  const { msg = '' } = await demand({
    method: 'POST',
    route: '/service/api/tunnel/destroy?access_token=',
    data: { tunnelId },
  });
  return { success: true, msg };
};

/** Closes a tunnel without waiting for the answer. */
export const dropTunnel = (tunnelId: string, network?: CloudNetwork): void => {
  const close = () => destroyTunnel(tunnelId);
  (network ? withTenant({ ...network }, close) : close()).catch(() => {});
};

/** `data.domainUrl` is the tunnel's web address. */
export const getKUMAWebTunnel = cloudCall(
  (tunnelId: string): CloudRequest<{ data: { domainUrl: string } }> => ({
    method: 'POST',
    route: '/service/api/tunnel/web/get_tunnel?access_token=',
    data: { tunnelId },
    failure: { code: TUNNEL_FAILED },
  }),
);

export type HostTunnel = {
  id: string;
  tunnelStatus: string;
  localHost: string;
  localPort: number | string;
  finishTime: number;
};

type HostTunnelSearch = { remoteClient: string; remoteHost: string; startCount: number; length: number };

/** The last three tunnels from a device to one address on its network. */
export const getLastHostTunnel = cloudCall(
  (remoteClient: string, remoteHost: string): CloudRequest<{ list: HostTunnel[] }> => ({
    method: 'POST',
    route: '/service/api/tunnel/transit/target/tunnel/list?access_token=',
    data: { remoteClient, startCount: 0, length: 3, remoteHost } satisfies HostTunnelSearch,
    failure: { code: TUNNEL_FAILED },
  }),
);
