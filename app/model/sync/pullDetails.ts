import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { type CloudRequest, send } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import { readPages } from './readPages';
import type { SyncRun } from './syncRun';
import { takeSnapshot, updateRecord } from './takeGroups';

/** The number of pages in a list of all the tenant's networks, with the empty one at its end. */
const pagesFor = ({ tenantId }: SyncRun, perPage: number) =>
  Math.ceil(networkStore.networkListToMap(tenantId, 'SYNCOK').size / perPage) + 1;

const sendInTenant = <R>(run: SyncRun, request: CloudRequest<R>) => withTenant(run, () => send(request));

const SCENE_PAGE_LENGTH = 300;

type NetworkScene = { buildingId?: number; sceneType?: string };

/** Reads from the cloud what kind of place each network is, such as a hotel, and keeps it on the network's record. */
const pullScenes = (run: SyncRun) => {
  const snapshot = takeSnapshot();
  const readPage = (page: number) =>
    sendInTenant<{ list: NetworkScene[] }>(run, {
      method: 'POST',
      route: Urls.nimboPath.networkListSmartScene(page, SCENE_PAGE_LENGTH),
      timeout: 5000,
    });
  const takePage = (list: NetworkScene[]) => {
    const sceneTypes = new Map(list.map(({ buildingId, sceneType }) => [buildingId, sceneType]));
    for (const record of networkStore.queryNetwork()) {
      const sceneType = record.nimboGroupId && sceneTypes.get(record.nimboGroupId);
      if (sceneType) updateRecord(record, snapshot.get(record.lnid), { sceneType });
    }
  };
  return readPages(run, readPage, ({ list }) => list, takePage, pagesFor(run, SCENE_PAGE_LENGTH));
};

const QUALITY_PAGE_LENGTH = 30;

type NetworkQuality = { lnid?: string; issueNum?: number; riskNum?: number };

/**
 * Reads from the cloud how many faults and risks each network has, and keeps the numbers on the network's record.
 * `key`: the access key of the user's login.
 */
const pullQuality = (run: SyncRun, key: string) => {
  const records = new Map(networkStore.queryNetwork().map((record) => [record.lnid, record]));
  const readPage = (page: number) =>
    sendInTenant<{ groupList: NetworkQuality[] }>(run, {
      via: 'nimbo4',
      method: 'POST',
      route: Urls.nimbo4Path.maintenanceNetworks(key, page, QUALITY_PAGE_LENGTH),
      wait: 8000,
      quiet: true,
    });
  const takePage = (list: NetworkQuality[]) => {
    for (const { lnid = '', issueNum, riskNum } of list) {
      const record = records.get(lnid);
      if (!record) continue;
      record.issueNum = issueNum;
      record.riskNum = riskNum;
    }
  };
  return readPages(run, readPage, ({ groupList }) => groupList, takePage, pagesFor(run, QUALITY_PAGE_LENGTH));
};

/** Adds what installers see on the tenant's networks: their scenes, and their numbers of issues and risks. */
export const pullDetails = async (run: SyncRun): Promise<void> => {
  const { nimboAuth, defaultTenantId } = store.getState().app;
  if (Constant.isHomeApp() || !nimboAuth?.key || run.over) return;
  const isOwnTenant = run.tenantId === defaultTenantId;
  await Promise.all([
    pullScenes(run).catch((error) => console.log('scenes not pulled', error)),
    isOwnTenant && pullQuality(run, nimboAuth.key).catch((error) => console.log('quality not pulled', error)),
  ]);
};
