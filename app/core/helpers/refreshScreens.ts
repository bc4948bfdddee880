import { getTargetRouteByName } from '#/core/helpers/goBack';

const refresh = (routeName: string, ...args: unknown[]) => {
  const params = getTargetRouteByName(routeName)?.params as { onRefreshFunc?: unknown } | undefined;
  if (typeof params?.onRefreshFunc === 'function') params.onRefreshFunc(...args);
};

/** Has the open page of the network read anew; `fromNimbo`: the one that was opened through the cloud. */
export const refreshNetInfoDetail = (fromNimbo?: boolean): void =>
  refresh(fromNimbo ? 'NetInfoDetailTabs' : 'NetInfoDetailTabsLocal');

/** Has the open discovery start again, with the SSID that the phone has joined. */
export const refreshFinDevice = (ssid?: unknown): void => {
  for (const routeName of ['FindNetTopo', 'FindNetTopo3']) refresh(routeName, ssid);
};

/** The same for the discovery of devices elsewhere. */
export const refreshTunnelDiscovery = (): void => refresh('FindNetTopoTunnel');
