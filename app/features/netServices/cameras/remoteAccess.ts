import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { createTunnelService, destroyTunnel, getLastHostTunnel } from '#/services/cloud/tunnels';

/** A tunnel to a recorder's web page. `link`: host and port. `until`: when it closes by itself. */
type RemoteAccess = { tunnelId: string; link: string; until: number };

/** Returns the last tunnel to an address. */
const readLastTunnel = async (network: NetworkRecord, sn: string, address: string) =>
  (await atCloud(network, () => getLastHostTunnel(sn, address))).list?.[0];

/** Returns the open tunnel to an address, if there is one. */
export const readRecorderAccess = async (
  network: NetworkRecord,
  address: string,
): Promise<RemoteAccess | undefined> => {
  const sn = gatewaySnOf(network);
  const lastTunnel = sn ? await readLastTunnel(network, sn, address) : undefined;
  if (lastTunnel?.tunnelStatus !== 'ESTABLISHED') return undefined;
  return {
    tunnelId: lastTunnel.id,
    link: `${lastTunnel.localHost}:${lastTunnel.localPort}`,
    until: lastTunnel.finishTime,
  };
};

const PAGE_PORT = 80;
const ACCESS_HOURS = 1;
const TIMEOUT_MS = 30000;

/**
 * Opens a recorder's web page to the Internet for an hour, through the network's gateway; does nothing if it is open.
 * Throws if the network has no gateway, or the user may only look at it.
 */
export const openRemoteAccess = async (network: NetworkRecord, address: string) => {
  const sn = gatewaySnOf(network);
  if (!sn) throw new Error(I18n.t('sceneConfig.nonGateway'));
  await demandWriting(network);
  const isOpen = async () => {
    const { tunnelStatus } = (await readLastTunnel(network, sn, address)) ?? {};
    // The tunnel is still being opened, which may fail. This error makes `writeAndVerify` ask again.
    if (tunnelStatus === 'CREATING') throw new Error(tunnelStatus);
    return tunnelStatus === 'ESTABLISHED';
  };
  // An earlier press may have opened it.
  if (await isOpen().catch(() => false)) return;
  // The cloud expects this spelling.
  const createTunnel = () => createTunnelService(sn, address, 'UNKOWN', PAGE_PORT, ACCESS_HOURS, TIMEOUT_MS, network);
  await writeAndVerify(() => ensureSuccess(createTunnel()), isOpen);
};

export const closeRemoteAccess = async (network: NetworkRecord, { tunnelId }: RemoteAccess, address: string) => {
  const isClosed = async () => (await readRecorderAccess(network, address))?.tunnelId !== tunnelId;
  await changeAtCloud(network, () => destroyTunnel(tunnelId), isClosed);
};

/** For a recorder that is gone. If this fails, the tunnel closes by itself within an hour. */
export const endRecorderAccess = async (network: NetworkRecord, address: string): Promise<void> => {
  try {
    const access = await readRecorderAccess(network, address);
    if (access) await closeRemoteAccess(network, access, address);
  } catch (error) {
    console.log('remote access not closed', error);
  }
};
