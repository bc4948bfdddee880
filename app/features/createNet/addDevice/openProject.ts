import { getTargetRouteByName, goBackToPage } from '#/core/helpers/goBack';
import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * Opens the network's page after it was set up or extended. From there, "Back" leads home, not into the steps again.
 */
export const openProject = (network: NetworkRecord, fromNimbo = true) => {
  const page = fromNimbo ? 'NetInfoDetailTabs' : 'NetInfoDetailTabsLocal';
  if (!getTargetRouteByName(page)) goBackToPage(undefined, 'HomeTabs');
  navigate(page, { network, localOnly: !fromNimbo, fromNimbo });
};
