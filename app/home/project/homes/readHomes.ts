import { I18n } from '#/core/text/I18n';
import { isShownAtHome } from '#/model/devices/leader';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';

export const isInCloud = ({ syncNimboStatus }: NetworkRecord) => syncNimboStatus === 'SYNCOK';

/** Whether the network is shown as a home. Networks that aren't in the cloud were set up on this phone. */
const isHome = (network: NetworkRecord) => {
  const { syncNimboStatus, mainProductType } = network;
  if (!isInCloud(network)) return syncNimboStatus !== 'DELETE' && mainProductType === 'WIM';
  return isShownAtHome(network);
};

/** Returns the user's networks without a home router, which only the installers' application shows. */
const readOtherNetworks = (): NetworkRecord[] => {
  const isOwn = isOwnedBy(getOwner());
  return networkStore.queryNetwork({ filter: (network) => isInCloud(network) && !isHome(network) && isOwn(network) });
};

/** Returns why the user doesn't find some of his networks among his homes, or undefined if they are all there. */
export const explainOtherNetworks = (): string | undefined => {
  const [network, ...moreNetworks] = readOtherNetworks();
  if (!network) return undefined;
  return moreNetworks.length ? I18n.t('netShare.notHomes') : I18n.t('netShare.notHome', { name: network.networkName });
};

/** The user's homes and those shared with him, the newest first. */
export const readHomes = (): NetworkRecord[] => {
  const isOwn = isOwnedBy(getOwner());
  return networkStore.queryNetwork({
    filter: (network) => isHome(network) && isOwn(network),
    sort: ({ createTime: a = 0 }, { createTime: b = 0 }) => b - a,
  });
};
