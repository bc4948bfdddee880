import { kvStorage } from '#/core/storage/kvStorage';
import { networkStore } from '#/model/store/networkStore';
import { updateNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { type SceneConfigRecord, setNetworkSceneConfig } from '#/services/cloud/sceneRecord';
import { withTenant } from '#/services/cloud/tenants';
import { syncEnd } from './syncRun';

type Entry = SceneConfigRecord & { nimboGroupId?: number; networkScene?: string };

const upload = async (entry: Entry, groupId: number) => {
  await setNetworkSceneConfig(entry);
  const list = [{ key: 'networkScene', value: entry.networkScene || 'normal' }];
  const { success, code } = await updateNetworkKvFromNimbo(entry, { groupId, list });
  if (success || code !== undefined) return;
  // Nobody answered: the whole entry is due again.
  await kvStorage.update<Entry[]>('localSceneCfgList', (now) =>
    now?.map((one) =>
      one.lnid === entry.lnid && one.configTime === entry.configTime ? { ...one, hasUpload: false } : one,
    ),
  );
};

/** Sends the scene configurations that the cloud has not got yet. Does not wait until they are there. */
export const syncSceneConfig = async (): Promise<void> => {
  // A new network may just be on its way to the cloud.
  await networkStore.loading;
  await syncEnd();
  const list = await kvStorage.readData<Entry[]>('localSceneCfgList').catch(() => []);
  for (const entry of Array.isArray(list) ? list : []) {
    const network = networkStore.queryNetwork({ filter: ({ lnid }) => lnid === entry.lnid })[0];
    const groupId = network?.nimboGroupId;
    // Without a record it is another account's.
    if (entry.hasUpload === true || !groupId) continue;
    void withTenant(network, () => upload(entry, groupId)).catch((error) => console.log('scene not sent', error));
  }
};
