import { Urls } from '#/core/constants/Urls';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

/** `ipUrl` is there once the tunnel is open. */
type TunnelReply = { data: { tunnelId: string | number; ipUrl?: string } };

type TunnelOrder = { adminProtocol: 'HTTP'; sn: string; isDirectCreate: true; remoteHost: string };

const timeout = 8000;

const openTunnel = cloudCall(
  (sn: string): CloudRequest<TunnelReply> => ({
    method: 'POST',
    route: Urls.nimboPath.getACTunnelUrl,
    data: { adminProtocol: 'HTTP', sn, isDirectCreate: true, remoteHost: '127.0.0.1' } satisfies TunnelOrder,
    timeout,
  }),
);

/** Returns the tunnel as it is now; asked again and again until it is open. */
const createTunnel = cloudCall(
  (sn: string, tunnelId: string | number): CloudRequest<TunnelReply> => ({
    method: 'POST',
    route: Urls.nimboPath.getACTunnel,
    data: { tunnelId, sn },
    timeout,
  }),
);

const POLL_INTERVAL_MS = 3000;
const TRIES = 10;

/**
 * Opens a tunnel to the web pages that a controller has itself. Returns their address, or undefined if `stopFlag` was
 * set meanwhile. Throws if the tunnel can't be opened within half a minute, or if the user may only look.
 */
export const openController = async (network: NetworkRecord, sn: string, stopFlag: StopFlag) => {
  await demandWriting(network);
  const firstReply = await callInTenant(network, () => openTunnel(sn));
  const tunnel = firstReply.success ? firstReply.data : undefined;
  let url = tunnel?.ipUrl;
  for (let tries = 0; tunnel && !url && tries < TRIES && !stopFlag.stop; tries++) {
    await commonDelay(POLL_INTERVAL_MS);
    if (stopFlag.stop) break;
    const reply = await callInTenant(network, () => createTunnel(sn, tunnel.tunnelId));
    url = reply.success ? reply.data?.ipUrl : undefined;
  }
  if (stopFlag.stop) return undefined;
  if (!isWebAddress(url))
    throw new Error([I18n.t('netInfo.createTunnelFail'), firstReply.msg].filter(Boolean).join('\n'));
  return url;
};
