import { I18n } from '#/core/text/I18n';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { demand } from '#/model/scene/smart/asking';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import { createTunnelService, destroyTunnel, getLastHostTunnel } from '#/services/cloud/tunnels';

/** A way from outside to a recorder's page. `link`: host and port. `until`: when it closes by itself. */
type RemoteAccess = { tunnelId: string; link: string; until: number };

/** The open way to an address, if there is one. */
export const readRemoteAccess = async (network: NetworkRecord, address: string): Promise<RemoteAccess | undefined> => {
  const sn = gatewaySnOf(network);
  if (!sn) return undefined;
  const [last] = (await demand(network, () => getLastHostTunnel(sn, address))).list ?? [];
  if (last?.tunnelStatus !== 'ESTABLISHED') return undefined;
  return { tunnelId: last.id, link: `${last.localHost}:${last.localPort}`, until: last.finishTime };
};

const PAGE_PORT = 80;
const HOURS = 1;
const PATIENCE = 30000;

export const openRemoteAccess = async (network: NetworkRecord, address: string) => {
  const sn = gatewaySnOf(network);
  if (!sn) throw new Error(I18n.t('sceneConfig.nonGateway'));
  await demandWriting(network);
  // So spelt.
  const opening = createTunnelService(sn, address, 'UNKOWN', PAGE_PORT, HOURS, PATIENCE, network);
  const { code, msg } = await opening;
  if (code !== 0) throw new Error(msg || I18n.t('sceneConfig.openDevFailed'));
};

export const closeRemoteAccess = async (network: NetworkRecord, { tunnelId }: RemoteAccess) => {
  await demandWriting(network);
  await withTenant(network, () => destroyTunnel(tunnelId));
};

/** For a recorder that is gone. Where this fails, the way closes by itself within the hour. */
export const endRemoteAccess = async (network: NetworkRecord, address: string): Promise<void> => {
  try {
    const access = await readRemoteAccess(network, address);
    if (access) await closeRemoteAccess(network, access);
  } catch (error) {
    console.log('remote access not closed', error);
  }
};
