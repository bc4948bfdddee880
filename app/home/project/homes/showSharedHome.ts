import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { AcceptedOffer } from '#/model/share/shareProject';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { chooseHome } from './currentHome';
import { readHomes } from './readHomes';

/**
 * Has `renew` read the homes, and shows the one that the user has accepted. If it has no home router, tells the user why
 * it isn't shown.
 */
export const showSharedHome = async (
  renew: () => Promise<unknown>,
  { networkName: offeredName, knownIds }: AcceptedOffer,
): Promise<void> => {
  await renew();
  const isNew = (network: NetworkRecord) => !knownIds.has(network.lnid) && isShared(network);
  // After a first login, all shared homes are new.
  const acceptedOf = (networks: NetworkRecord[]) =>
    networks.find(({ networkName }) => networkName === offeredName) ?? networks[0];
  // The phone may know it already: from a first try whose answer was lost, or because it was shared with him before.
  const isAccepted = (network: NetworkRecord) => isShared(network) && network.networkName === offeredName;
  const findIn = (networks: NetworkRecord[]) => acceptedOf(networks.filter(isNew)) ?? networks.find(isAccepted);
  const home = findIn(readHomes());
  if (home) return void chooseHome(home);
  const hiddenNetwork = findIn(networkStore.queryNetwork());
  if (hiddenNetwork) tell('common.notice', I18n.t('netShare.notHome', { name: hiddenNetwork.networkName }));
};
