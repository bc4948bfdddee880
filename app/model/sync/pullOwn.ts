import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import { getMixProductTypeNum } from '#/model/catalog/deviceKinds';
import { networkStore } from '#/model/store/networkStore';
import type { DevTypeDetail } from '#/model/topology/typeCounts';
import { type Row, send } from '#/services/cloud/cloudCall';
import {
  asUnlisted,
  type CloudGroup,
  type Index,
  indexNetworks,
  lnidOf,
  readPages,
  takeGroups,
  type Unlisted,
} from './pull';
import type { SyncRun } from './syncRun';

const PER_PAGE = 200;

type OwnGroup = CloudGroup & {
  name: string;
  staCount?: number;
  upRate?: number;
  downRate?: number;
  devTypeDetail?: DevTypeDetail[];
};
type GroupList = { groupList: OwnGroup[] };
type Entry = { lnid: string; hasUpload?: boolean };

const listPage = (page: number, devTypeDetail: boolean): Row<GroupList> => ({
  via: 'direct',
  method: 'POST',
  route: Urls.nimboPath.networkList,
  data: { ovra: true, devTypeDetail, page, perPage: PER_PAGE, ignoreLogbiz: true },
  wait: 10000,
  quiet: true,
});

/** Drops the entries of networks that are gone. What the cloud has not got yet stays: it may be another account's. */
const prune = async (key: string, isDue: (entry: Entry) => boolean) => {
  const list = await kvStorage.readData<Entry[]>(key).catch(() => undefined);
  const kept = (entries: Entry[]) => {
    const records = indexNetworks();
    return entries.filter((entry) => records.has(entry.lnid) || isDue(entry));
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
      for (const { lnid, nimboGroupId } of networkStore.queryNetwork()) {
        const sceneType = nimboGroupId && scenes.get(nimboGroupId);
        if (sceneType) networkStore.upsertNetworkInMem({ lnid, sceneType });
      }
    },
  );
};

const pullQuality = async (run: SyncRun, key: string) => {
  type Quality = { lnid?: string; issueNum?: number; riskNum?: number };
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
      const records = indexNetworks();
      for (const { lnid, issueNum, riskNum } of list) {
        if (lnid && records.has(lnid)) networkStore.upsertNetworkInMem({ lnid, issueNum, riskNum });
      }
    },
  );
};

const orLog = async (what: string, work: Promise<unknown>) => {
  await work.catch((error) => console.log(what, error));
};

/**
 * Takes over the tenant's list of networks. Gives those of the phone's that are not on it; nothing when the list could
 * not be read to its end.
 */
export const pullOwn = async (run: SyncRun, tenantId: number, refused: Set<string>): Promise<Unlisted | undefined> => {
  const tenantName = store.getState().app.nimboAuth?.tenantName;
  const unlisted = asUnlisted(networkStore.networkListToMap(tenantId, 'SYNCOK').values());
  const groupsOf = ({ groupList }: Partial<GroupList>) => groupList;
  const strike = (groups: OwnGroup[]) => {
    for (const group of groups) unlisted.delete(lnidOf(group));
  };
  let before: Index;
  let longest = 0;
  const isComplete = await readPages(
    run,
    (page) => {
      before = indexNetworks();
      return send(listPage(page, true));
    },
    groupsOf,
    async (groups) => {
      longest = Math.max(longest, groups.length);
      const read = ({ name: networkName, staCount, upRate, downRate, devTypeDetail: details }: OwnGroup) => {
        const mixSceneData = getMixProductTypeNum(details);
        return { details, own: { tenantId, tenantName, networkName, staCount, upRate, downRate, mixSceneData } };
      };
      await takeGroups(groups, read, before, refused, run);
      strike(groups);
      if (!run.over) void networkStore.flushDb();
    },
  );
  // When a network is deleted elsewhere meanwhile, one of a later page moves up and is missed: look again.
  const mayHaveMissed = isComplete && unlisted.size > 0 && longest >= PER_PAGE;
  const isSure = mayHaveMissed
    ? await readPages(run, (page) => send(listPage(page, false)), groupsOf, strike)
    : isComplete;
  return isSure ? unlisted : undefined;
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
