import { getTargetRouteByName, goBackToPage } from '#/core/helpers/goBack';
import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * Leaves the steps that set a network up, or add to it, for the network's page. From there the way back leads home, and
 * never into the steps again.
 */
export const openProject = (network: NetworkRecord, fromNimbo = true) => {
  const page = fromNimbo ? 'NetInfoDetailTabs' : 'NetInfoDetailTabsLocal';
  if (!getTargetRouteByName(page)) goBackToPage(undefined, 'HomeTabs');
  navigate(page, { network, localOnly: !fromNimbo, fromNimbo });
};
