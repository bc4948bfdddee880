/*
 * Looks up projects for a search value and wraps each one with the screen and the parameters that
 * open it.
 */
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { findNetworks, pageName, paramsOf } from './projects';

// Nobody uses this today.

const matched = (item: NetworkRecord) => ({
  item,
  matchKey: 'networkName',
  openMode: 'local',
  pageName,
  pageParams: paramsOf(item),
});

export const searchProject = async ({ searchValue }: { searchValue: unknown }) =>
  findNetworks(searchValue).map(matched);
