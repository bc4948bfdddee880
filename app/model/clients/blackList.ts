import { sameMac } from '#/core/helpers/mac';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { changeFilter, type MacEntry, type StaFilter, setAllWirelessStaFilter } from './staFilter';

// The clients that all of a network's Wi-Fis turn away. By default the list goes through the cloud.

type Outcome = { success: boolean; msg: string; isUnanswered?: true };

export const demandBlackList = ({ type, macList }: StaFilter): MacEntry[] => {
  // If only listed clients may join, there is no black list, and writing one would lock them out.
  if (type === 'allow') throw new Error(I18n.t('StaBlackWhiteDetail.onlyListed'));
  return macList;
};

export const changeBlackList = async (
  network: NetworkRecord,
  edit: (list: MacEntry[]) => MacEntry[],
  fromNimbo = true,
): Promise<Outcome> => {
  const { code: _, ...outcome } = await changeFilter({ network, fromNimbo }, (currentFilter) => ({
    type: 'deny',
    macList: edit(demandBlackList(currentFilter)),
  }));
  // The clients on the network have changed with it.
  store.dispatch(appActions.clearCloudStaList());
  return outcome;
};

/** Blocks a client or lets it in again, through the cloud or on site. */
export const setBlocked = (network: NetworkRecord, fromNimbo: boolean, client: MacEntry, isBlocked: boolean) =>
  changeBlackList(
    network,
    (list) => [...list.filter(({ mac }) => !sameMac(mac, client.mac)), ...(isBlocked ? [client] : [])],
    fromNimbo,
  );

/** Writes the whole list; an empty one lets everybody in again. */
export const removeBlack = (network: NetworkRecord, macList: MacEntry[]): Promise<Outcome> =>
  setAllWirelessStaFilter(network, true, { type: 'deny', macList });
