import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { fetchNetworkKvFromNimbo, updateNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { getNetworkSceneConfig, type SceneConfigRecord, setNetworkSceneConfig } from '#/services/cloud/sceneRecord';
import { withTenant } from '#/services/cloud/tenants';
import { syncEnd } from './syncRun';

type Entry = SceneConfigRecord & { nimboGroupId?: number; networkScene?: string };

const CONFIG_LIST_KEY = 'localSceneCfgList';
const SCENE_KEY = 'networkScene';
const NO_SCENE = 'normal';

const sceneOf = ({ networkScene, scene }: Entry): string => networkScene || scene || NO_SCENE;

const dueEntries = async (): Promise<Entry[]> => {
  const list = await kvStorage.readData<Entry[]>(CONFIG_LIST_KEY).catch(() => []);
  return Array.isArray(list) ? list.filter(({ hasUpload }) => hasUpload !== true) : [];
};

/**
 * Whether the network has got a newer scene since. The cloud tells the time only of changes made with this login, so a
 * scene that another user has set counts as newer.
 */
const isOutdated = async (entry: Entry, network: NetworkRecord): Promise<boolean> => {
  const { data: sent } = await ensureSuccess(getNetworkSceneConfig(entry.lnid));
  if ((sent?.configTime ?? 0) > (entry.configTime ?? 0)) return true;
  const { list = [] } = await ensureSuccess(fetchNetworkKvFromNimbo(network, { key: SCENE_KEY }));
  const current = list.findLast(({ key }) => key === SCENE_KEY)?.value || NO_SCENE;
  return ![NO_SCENE, sceneOf(entry), sent?.sceneConfig?.scene].includes(current);
};

const forget = (entry: Entry) =>
  kvStorage.update<Entry[]>(CONFIG_LIST_KEY, (list = []) =>
    list.map((one) =>
      one.lnid === entry.lnid && one.configTime === entry.configTime ? { ...one, hasUpload: true } : one,
    ),
  );

/** Sends both parts of an entry. It counts as sent with the second one, so it is due again if the application ends in between. */
const upload = async (entry: Entry, groupId: number) => {
  const list = [{ key: SCENE_KEY, value: sceneOf(entry) }];
  const { isUnanswered } = await updateNetworkKvFromNimbo(entry, { groupId, list });
  if (!isUnanswered) await setNetworkSceneConfig(entry);
};

/** Sends the scene configurations that the cloud has not got yet. Does not wait until they are there. */
export const syncSceneConfig = async (): Promise<void> => {
  // A new network may just be on its way to the cloud.
  await networkStore.loading;
  await syncEnd();
  const due = await dueEntries();
  const account = () => store.getState().app.nimboAuth?.account;
  const sender = account();
  if (!sender) return;
  for (const { lnid } of due) {
    const network = networkStore.queryNetwork({ filter: (record) => record.lnid === lnid })[0];
    const groupId = network?.nimboGroupId;
    // The network is another account's, or not in the cloud yet.
    if (!groupId) continue;
    void withTenant(network, async () => {
      // While this waited for its turn, the network may have been configured anew.
      const entry = (await dueEntries()).find((one) => one.lnid === lnid);
      if (!entry) return;
      const isOver = await isOutdated(entry, network);
      if (account() !== sender) return;
      await (isOver ? forget(entry) : upload(entry, groupId));
    }).catch((error) => console.log('scene not sent', error));
  }
};
