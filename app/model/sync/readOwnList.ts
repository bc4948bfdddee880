import { Urls } from '#/core/constants/Urls';
import type { DevTypeDetail } from '#/model/topology/typeCounts';
import { send } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import { readPages } from './readPages';
import type { SyncRun } from './syncRun';
import type { CloudGroup } from './takeGroups';

export type OwnGroup = CloudGroup & {
  name: string;
  staCount?: number;
  upRate?: number;
  downRate?: number;
  devTypeDetail?: DevTypeDetail[];
};

export type OwnListQuery = {
  ovra: true;
  perPage: number;
  page?: number;
  devTypeDetail?: boolean;
  ignoreLogbiz?: true;
};

/**
 * Reads the user's own networks from the cloud, page by page, and calls `takePage` with each page. Returns whether the
 * list was read to its end.
 */
export const readOwnList = (run: SyncRun, takePage: (groups: OwnGroup[]) => Promise<void> | void): Promise<boolean> => {
  const requestPage = (page: number) =>
    send<{ groupList: OwnGroup[] }>({
      via: 'direct',
      method: 'POST',
      route: Urls.nimboPath.networkList,
      data: { ovra: true, devTypeDetail: true, page, perPage: 200, ignoreLogbiz: true } satisfies OwnListQuery,
      wait: 10000,
      quiet: true,
    });
  // Another window may have gone into another organisation (tenant), where all would be missing.
  const readPage = (page: number) => withTenant(run, () => requestPage(page), { anew: page === 1 });
  return readPages(run, readPage, ({ groupList }) => groupList, takePage);
};
