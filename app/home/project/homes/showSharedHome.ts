import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { chooseHome } from './currentHome';
import { readHomes } from './readHomes';

/** Reads a shared home with `renew`, and shows it. If it has no home router, tells the user why it isn't shown. */
export const showSharedHome = async (renew: () => Promise<unknown>): Promise<void> => {
  const knownIds = new Set(networkStore.queryNetwork().map(({ lnid }) => lnid));
  const isNew = (network: NetworkRecord) => !knownIds.has(network.lnid) && isShared(network);
  await renew();
  const home = readHomes().find(isNew);
  if (home) return void chooseHome(home);
  const [hiddenNetwork] = networkStore.queryNetwork({ filter: isNew });
  if (hiddenNetwork) tell('common.notice', I18n.t('netShare.notHome', { name: hiddenNetwork.networkName }));
};
