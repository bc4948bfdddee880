import type { StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { isWebAddress } from './cloudAddress';
import type { CloudNetwork } from './cloudCall';
import { callInTenant } from './tenants';
import { dropTunnel, getKUMAWebTunnel, type Tunnel } from './tunnels';

/**
 * Returns functions that open and close a screen's connection through the cloud to the web pages of a device
 * ("tunnel"). A new tunnel replaces the last one. One that is still being opened when the screen calls `close` is
 * closed, too.
 */
export const pageTunnel = (network: CloudNetwork) => {
  let currentTunnel: StopFlag & { tunnelId?: string } = { stop: false };
  const handOver = () => {
    currentTunnel = { stop: false };
  };
  const close = () => {
    currentTunnel.stop = true;
    if (currentTunnel.tunnelId) dropTunnel(currentTunnel.tunnelId, network);
    handOver();
  };
  return {
    close,
    /** Keeps the tunnel open. From now on the caller has to close it. */
    handOver,
    /** `begin` opens the tunnel or throws. Returns undefined if `close` was called meanwhile. */
    open: async (begin: (stopFlag: StopFlag) => Promise<Tunnel>) => {
      close();
      // Its `stop` is set if `close` or another `open` is called meanwhile.
      const newTunnel = currentTunnel;
      const tunnel = await begin(newTunnel).catch((error) => {
        if (!newTunnel.stop) throw error;
      });
      if (!tunnel) return undefined;
      const { tunnelId, webPwd } = tunnel;
      const page = await callInTenant(network, () => getKUMAWebTunnel(tunnelId));
      const url = page.success ? page.data?.domainUrl : undefined;
      if (!newTunnel.stop && isWebAddress(url)) {
        newTunnel.tunnelId = tunnelId;
        return { url, tunnelId, webPwd };
      }
      dropTunnel(tunnelId, network);
      if (newTunnel.stop) return undefined;
      throw new Error(page.msg || I18n.t('netInfo.createTunnelFail'));
    },
  };
};
