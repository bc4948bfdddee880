import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { send } from '#/services/cloud/cloudCall';
import { readPages } from './readPages';
import type { SyncRun } from './syncRun';
import { knownLnids } from './takeGroups';

type Entry = { lnid: string; hasUpload?: boolean };

/** Drops the entries of networks that are gone. What the cloud has not got yet stays: it may be another account's. */
const prune = async (key: string, isDue: (entry: Entry) => boolean) => {
  const list = await kvStorage.readData<Entry[]>(key).catch(() => undefined);
  const kept = (entries: Entry[]) => {
    const known = knownLnids();
    return entries.filter((entry) => known.has(entry.lnid) || isDue(entry));
  };
  if (!Array.isArray(list) || kept(list).length === list.length) return;
  await kvStorage.update<Entry[]>(key, (now) => (Array.isArray(now) ? kept(now) : now));
};

const pullScenes = async (run: SyncRun) => {
  type Scene = { buildingId?: number; sceneType?: string };
  await readPages(
    run,
    (page) =>
      send<{ list: Scene[] }>({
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
  );
};

const pullQuality = async (run: SyncRun, key: string) => {
  type Quality = { lnid?: string; issueNum?: number; riskNum?: number };
  const records = new Map(networkStore.queryNetwork().map((record) => [record.lnid, record]));
  await readPages(
    run,
    (page) =>
      send<{ groupList: Quality[] }>({
        via: 'nimbo4',
        method: 'POST',
        route: Urls.nimbo4Path.maintenanceNetworks(key, page, 30),
        wait: 8000,
        quiet: true,
      }),
    ({ groupList }) => groupList,
    (list) => {
      for (const { lnid = '', issueNum, riskNum } of list)
        Object.assign(records.get(lnid) ?? {}, { issueNum, riskNum });
    },
  );
};

const orLog = async (what: string, work: Promise<unknown>) => {
  await work.catch((error) => console.log(what, error));
};

/** What follows once the tenant's list is here whole. */
export const pullDetails = async (run: SyncRun, tenantId: number): Promise<void> => {
  await prune('localSceneCfgList', ({ hasUpload }) => !hasUpload);
  await prune('sceneSelectedList', () => false);
  const { nimboAuth, defaultTenantId } = store.getState().app;
  if (Constant.isHomeApp() || !nimboAuth?.key || run.stop || run.over) return;
  await orLog('scenes not pulled', pullScenes(run));
  if (tenantId === defaultTenantId && !run.stop && !run.over) {
    await orLog('quality not pulled', pullQuality(run, nimboAuth.key));
  }
};
