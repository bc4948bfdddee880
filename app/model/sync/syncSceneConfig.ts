import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { updateNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { type SceneConfigRecord, setNetworkSceneConfig } from '#/services/cloud/sceneRecord';
import { withTenant } from '#/services/cloud/tenants';
import { syncEnd } from './syncRun';

/** A scene configuration that was stored on the phone. */
type StoredConfig = SceneConfigRecord & { networkScene?: string };

const readUnsent = async (): Promise<StoredConfig[]> => {
  const list = await kvStorage.readData<StoredConfig[]>('localSceneCfgList').catch(() => []);
  return Array.isArray(list) ? list.filter(({ hasUpload }) => hasUpload !== true) : [];
};

/**
 * Sends the scene and its configuration. It counts as sent with the second part, so it is due again if the application
 * ends in between.
 */
const upload = async (config: StoredConfig, groupId: number) => {
  const list = [{ key: 'networkScene', value: config.networkScene || config.scene || 'normal' }];
  const { isUnanswered } = await updateNetworkKvFromNimbo(config, { groupId, list });
  if (!isUnanswered) await setNetworkSceneConfig(config);
};

/**
 * Sends the cloud the settings with which networks were set up on this phone, if it hasn't got them yet. Returns before
 * they have arrived.
 */
export const syncSceneConfig = async (): Promise<void> => {
  // A new network may just be on its way to the cloud.
  await networkStore.loading;
  await syncEnd();
  const unsentConfigs = await readUnsent();
  if (!store.getState().app.nimboAuth) return;
  for (const config of unsentConfigs) {
    const network = networkStore.queryNetwork({ filter: ({ lnid }) => lnid === config.lnid })[0];
    const groupId = network?.nimboGroupId;
    // The network is another account's, or not in the cloud yet.
    if (!groupId) continue;
    void withTenant(network, () => upload(config, groupId)).catch((error) => console.log('scene not sent', error));
  }
};
