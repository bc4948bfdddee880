import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { type CloudRequest, send } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import { readPages } from './readPages';
import type { SyncRun } from './syncRun';
import { knownNow, update } from './takeGroups';

/** The number of pages in a list of all the tenant's networks, with the empty one at its end. */
const pagesFor = ({ tenantId }: SyncRun, perPage: number) =>
  Math.ceil(networkStore.networkListToMap(tenantId, 'SYNCOK').size / perPage) + 1;

const ask = <R>(run: SyncRun, row: CloudRequest<R>) => withTenant(run, () => send(row));

const pullScenes = (run: SyncRun) => {
  const known = knownNow();
  return readPages(
    run,
    (page) =>
      ask<{ list: { buildingId?: number; sceneType?: string }[] }>(run, {
        method: 'POST',
        route: Urls.nimboPath.networkListSmartScene(page, 300),
        timeout: 5000,
      }),
    ({ list }) => list,
    (list) => {
      const scenes = new Map(list.map(({ buildingId, sceneType }) => [buildingId, sceneType]));
      for (const record of networkStore.queryNetwork()) {
        const sceneType = record.nimboGroupId && scenes.get(record.nimboGroupId);
        if (sceneType) update(record, known.get(record.lnid), { sceneType });
      }
    },
    pagesFor(run, 300),
  );
};

const pullQuality = (run: SyncRun, key: string) => {
  const records = new Map(networkStore.queryNetwork().map((record) => [record.lnid, record]));
  return readPages(
    run,
    (page) =>
      ask<{ groupList: { lnid?: string; issueNum?: number; riskNum?: number }[] }>(run, {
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
    pagesFor(run, 30),
  );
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
