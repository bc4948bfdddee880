import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { vpnRouterOf } from '#/model/vpn/remoteAccess';
import { callInTenant } from '#/services/cloud/tenants';
import { isRouterRead, kovCloudTriggerUpdate } from '#/services/device/kov/cloud';

/** Has the cloud read the router's present state. If the cloud refuses, its stored state is used. */
export const refreshRouter = async (network: NetworkRecord, signal: AbortSignal): Promise<void> => {
  const { serialNumber: sn } = vpnRouterOf(network);
  const { success } = await callInTenant(network, () => kovCloudTriggerUpdate(sn));
  if (!success) return;
  const stopFlag = { stop: signal.aborted };
  signal.addEventListener('abort', () => {
    stopFlag.stop = true;
  });
  if (!(await isRouterRead(sn, stopFlag, network))) throw new Error(I18n.t('vpnConfig.loadingGateWayInfoErr'));
};
