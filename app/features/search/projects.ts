import { store } from '#/core/store/store';
import { searchTextOf } from '#/core/text/searchTextOf';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { moreProjects } from './projectOpener';
import { firstWord, type SearchEngine, type SearchItem } from './SearchItem';

/** The page of a network. Whether it is reached on site or through the cloud is decided when it is opened. */
export const pageName = 'NetInfoDetailTabs';
export const paramsOf = (network: NetworkRecord) => ({ network, localOnly: false, fromNimbo: true });

const pending = ({ syncNimboStatus }: NetworkRecord) => Number(syncNimboStatus !== 'SYNCOK');

/**
 * Returns the user's projects whose names contain the word: first those that aren't in the cloud yet, then the newest.
 */
export const findNetworks = (searchValue: unknown): NetworkRecord[] => {
  if (typeof searchValue !== 'string') return [];
  const word = searchTextOf(firstWord([searchValue]));
  const isOwn = isOwnedBy(getOwner());
  const isSignedIn = !!store.getState().app.nimboAuth;
  const fits = ({ networkName }: NetworkRecord) => !!networkName && searchTextOf(networkName).includes(word);
  const networks = networkStore.queryNetwork({
    filter: (network) =>
      network.syncNimboStatus !== 'DELETE' && isOwn(network) && (isSignedIn || !isShared(network)) && fits(network),
    sort: (a, b) => pending(b) - pending(a) || (b.createTime ?? 0) - (a.createTime ?? 0),
  });
  return [...networks, ...moreProjects().filter(fits)];
};

/** Returns a project as a search result, which opens the project's page. */
const itemOf = (network: NetworkRecord, words: string[]): SearchItem => {
  const { networkName = '', lnid, tenantId, sceneType } = network;
  return {
    name: networkName,
    keywords: [],
    inputKeyword: words.join(' '),
    tags: [],
    details: '',
    version: 1,
    bigClass: 'project',
    rstType: 'project',
    rst: {
      openMode: 'local',
      link: pageName,
      params: paramsOf(network),
      lnid,
      tenantId,
      sceneType,
      picUrl: '',
      picMode: 'local',
    },
  };
};

export const projectEngine: SearchEngine = async (words, limit) => ({
  success: true,
  bigClass: 'project',
  items: findNetworks(words[0])
    .slice(0, limit)
    .map((network) => itemOf(network, words)),
});
