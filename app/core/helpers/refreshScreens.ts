import { getTargetRouteByName } from '#/core/helpers/goBack';

const refresh = (routeName: string, ...args: unknown[]) => {
  const params = getTargetRouteByName(routeName)?.params as { onRefreshFunc?: unknown } | undefined;
  if (typeof params?.onRefreshFunc === 'function') params.onRefreshFunc(...args);
};

/** Refreshes the open page of the network. `fromNimbo`: the page that was opened through the cloud. */
export const refreshNetInfoDetail = (fromNimbo?: boolean): void =>
  refresh(fromNimbo ? 'NetInfoDetailTabs' : 'NetInfoDetailTabsLocal');

/** Restarts the open search for devices, with the SSID that the phone has joined. */
export const refreshFinDevice = (ssid?: unknown): void => {
  for (const routeName of ['FindNetTopo', 'FindNetTopo3']) refresh(routeName, ssid);
};

/** Restarts the open search for devices of a distant network. */
export const refreshTunnelDiscovery = (): void => refresh('FindNetTopoTunnel');
