import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { send } from '#/services/cloud/cloudCall';
import { readPages } from './readPages';
import type { SyncRun } from './syncRun';

/** The pages of a list that names every network of the tenant, with the empty one at its end. */
const pagesFor = (tenantId: number, perPage: number) =>
  Math.ceil(networkStore.networkListToMap(tenantId, 'SYNCOK').size / perPage) + 1;

const pullScenes = (run: SyncRun, tenantId: number) =>
  readPages(
    run,
    (page) =>
      send<{ list: { buildingId?: number; sceneType?: string }[] }>({
        method: 'POST',
        route: Urls.nimboPath.networkListSmartScene(page, 300),
        timeout: 5000,
      }),
    ({ list }) => list,
    (list) => {
      const scenes = new Map(list.map(({ buildingId, sceneType }) => [buildingId, sceneType]));
      for (const record of networkStore.queryNetwork()) {
        const sceneType = record.nimboGroupId && scenes.get(record.nimboGroupId);
        if (sceneType) record.sceneType = sceneType;
      }
    },
    pagesFor(tenantId, 300),
  );

const pullQuality = (run: SyncRun, tenantId: number, key: string) => {
  const records = new Map(networkStore.queryNetwork().map((record) => [record.lnid, record]));
  return readPages(
    run,
    (page) =>
      send<{ groupList: { lnid?: string; issueNum?: number; riskNum?: number }[] }>({
        via: 'nimbo4',
        method: 'POST',
        route: Urls.nimbo4Path.maintenanceNetworks(key, page, 30),
        wait: 8000,
        quiet: true,
      }),
    ({ groupList }) => groupList,
    (list) => {
      for (const { lnid = '', issueNum, riskNum } of list) {
        const record = records.get(lnid);
        if (record) Object.assign(record, { issueNum, riskNum });
      }
    },
    pagesFor(tenantId, 30),
  );
};

/** Adds to the tenant's networks what installers see on them besides: their scene, and how they fare. */
export const pullDetails = async (run: SyncRun, tenantId: number): Promise<void> => {
  const { nimboAuth, defaultTenantId } = store.getState().app;
  if (Constant.isHomeApp() || !nimboAuth?.key || run.stop || run.over) return;
  const isOwnTenant = tenantId === defaultTenantId;
  await Promise.all([
    pullScenes(run, tenantId).catch((error) => console.log('scenes not pulled', error)),
    isOwnTenant && pullQuality(run, tenantId, nimboAuth.key).catch((error) => console.log('quality not pulled', error)),
  ]);
};
