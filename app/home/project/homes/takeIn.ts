import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import { networkStore } from '#/model/store/networkStore';
import { readHomes } from './readHomes';

/** Reads what somebody has shared. A network without a home router is not among the homes, and the user learns why. */
export const takeIn = async (renew: () => Promise<unknown>): Promise<void> => {
  const known = new Set(networkStore.queryNetwork().map(({ lnid }) => lnid));
  await renew();
  for (const { lnid } of readHomes()) known.add(lnid);
  const [hidden] = networkStore.queryNetwork({ filter: (network) => !known.has(network.lnid) && isShared(network) });
  if (hidden) tell('common.notice', I18n.t('netShare.notHome', { name: hidden.networkName }));
};
