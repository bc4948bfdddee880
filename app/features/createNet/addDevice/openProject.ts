import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Leaves the adding for the network's page. */
export const openProject = (network: NetworkRecord) =>
  navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
