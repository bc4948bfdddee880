import { getTargetRouteByName, goBackToPage } from '#/core/helpers/goBack';
import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Leaves the adding for the network's page. From there the way back leads home, and never into the adding again. */
export const openProject = (network: NetworkRecord) => {
  if (!getTargetRouteByName('NetInfoDetailTabs')) goBackToPage(undefined, 'HomeTabs');
  navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
};
