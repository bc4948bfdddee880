import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { updateNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { type SceneConfigRecord, setNetworkSceneConfig } from '#/services/cloud/sceneRecord';
import { withTenant } from '#/services/cloud/tenants';
import { syncEnd } from './syncRun';

type Entry = SceneConfigRecord & { nimboGroupId?: number; networkScene?: string };

const dueEntries = async (): Promise<Entry[]> => {
  const list = await kvStorage.readData<Entry[]>('localSceneCfgList').catch(() => []);
  return Array.isArray(list) ? list.filter(({ hasUpload }) => hasUpload !== true) : [];
};

/** The entry counts as sent with the second of the two, so that it is due again if the application ends in between. */
const upload = async (entry: Entry, groupId: number) => {
  const list = [{ key: 'networkScene', value: entry.networkScene || entry.scene || 'normal' }];
  const { success, code } = await updateNetworkKvFromNimbo(entry, { groupId, list });
  if (success || code !== undefined) await setNetworkSceneConfig(entry);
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
    // Without a record it is another account's.
    if (!groupId) continue;
    void withTenant(network, async () => {
      // While this waited for its turn, the network may have been configured anew.
      const entry = (await dueEntries()).find((one) => one.lnid === lnid);
      if (entry && account() === sender) await upload(entry, groupId);
    }).catch((error) => console.log('scene not sent', error));
  }
};
