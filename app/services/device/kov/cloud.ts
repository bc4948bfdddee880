import { Urls } from '#/core/constants/Urls';
import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { tryLater } from '#/core/text/tryLater';
import { type CloudNetwork, type CloudRequest, type CloudResult, cloudCall } from '#/services/cloud/cloudCall';
import { webcliSendCommand } from '#/services/cloud/commandRelay';
import { callInTenant } from '#/services/cloud/tenants';
import type { DeviceData } from '../deviceCommand';

const failure = () => ({ code: -1, msg: tryLater() });

/** Tells the cloud to read the device's data again. */
export const kovCloudTriggerUpdate = cloudCall(
  (sn: string): CloudRequest<{ data?: DeviceData }> => ({
    method: 'POST',
    route: Urls.nimboPath.triggerKovUpdate(sn),
    failure: failure(),
  }),
);

/** `data.executeStatus` is "SUCCESS" once the cloud has done so. */
export const kovCloudIsGettingInfo = cloudCall(
  (sn: string): CloudRequest<{ data?: { executeStatus?: string } }> => ({
    method: 'GET',
    route: Urls.nimboPath.getKovTriggerStatus(sn),
    failure: failure(),
  }),
);

/** An interface as the cloud knows it; more fields than these. */
type CloudInterface = {
  port: number | string;
  intfType: string;
  type: 'LAN' | 'WAN';
  linestatus: string;
  speed: string;
  ipAddr: string;
  alias: string;
  dialers?: string[];
};

export const readCloudInterfaces = cloudCall(
  (sn: string): CloudRequest<{ data?: CloudInterface[] }> => ({
    method: 'GET',
    route: Urls.nimboPath.getKovIntfInfo(sn),
    failure: failure(),
  }),
);

const READ_TIMEOUT_MS = 30000;

const callCloud = <R>(network: CloudNetwork | undefined, call: () => Promise<CloudResult<R>>) =>
  network ? callInTenant(network, call) : call();

/** Waits until the cloud has read the device's data. Returns false if that takes longer than half a minute. */
export const isRouterRead = async (sn: string, stopFlag?: StopFlag, network?: CloudNetwork): Promise<boolean> => {
  const successfulReply = await poll(
    () => callCloud(network, () => kovCloudIsGettingInfo(sn)),
    (reply) => reply.success && reply.data?.executeStatus === 'SUCCESS',
    { every: 1000, until: Date.now() + READ_TIMEOUT_MS, stopFlag },
  );
  return !!successfulReply;
};

/**
 * Refreshes the cloud's data of the device. Returns false if the cloud refuses or takes longer than half a minute. With
 * `network`, each request enters its tenant.
 */
export const triggerPortAndSwitch = async (sn: string, stopFlag?: StopFlag, network?: CloudNetwork): Promise<boolean> =>
  (await callCloud(network, () => kovCloudTriggerUpdate(sn))).success && isRouterRead(sn, stopFlag, network);

/** Runs a command on a router through the cloud. Returns the printed document, or undefined if there is none. */
export const showThroughCloud = async (sn: string, command: string): Promise<DeviceData> => {
  const echoes = await webcliSendCommand([sn], [command], 15000, 'EXEC');
  const echo = Array.isArray(echoes) ? echoes[0] : undefined;
  const rsp = echo?.status === 'FINISH' ? echo.cliResponseList?.[0]?.rsp : undefined;
  return rsp && typeof rsp === 'object' ? rsp : undefined;
};
