import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { fetchNetworkKvFromNimbo, updateNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { getNetworkSceneConfig, type SceneConfigRecord, setNetworkSceneConfig } from '#/services/cloud/sceneRecord';
import { withTenant } from '#/services/cloud/tenants';
import { syncEnd } from './syncRun';

/** A scene configuration that was stored on the phone. */
type StoredConfig = SceneConfigRecord & { nimboGroupId?: number; networkScene?: string };

const CONFIG_LIST_KEY = 'localSceneCfgList';
const SCENE_KEY = 'networkScene';
const NO_SCENE = 'normal';

const sceneOf = ({ networkScene, scene }: StoredConfig): string => networkScene || scene || NO_SCENE;

const readUnsent = async (): Promise<StoredConfig[]> => {
  const list = await kvStorage.readData<StoredConfig[]>(CONFIG_LIST_KEY).catch(() => []);
  return Array.isArray(list) ? list.filter(({ hasUpload }) => hasUpload !== true) : [];
};

/**
 * Whether the network has got a newer scene since. The cloud tells the time only of changes made with this login, so a
 * scene that another user has set counts as newer.
 */
const isOutdated = async (config: StoredConfig, network: NetworkRecord): Promise<boolean> => {
  const { data: cloudConfig } = await ensureSuccess(getNetworkSceneConfig(config.lnid));
  if ((cloudConfig?.configTime ?? 0) > (config.configTime ?? 0)) return true;
  const { list = [] } = await ensureSuccess(fetchNetworkKvFromNimbo(network, { key: SCENE_KEY }));
  const currentScene = list.findLast(({ key }) => key === SCENE_KEY)?.value || NO_SCENE;
  return ![NO_SCENE, sceneOf(config), cloudConfig?.sceneConfig?.scene].includes(currentScene);
};

/** Marks the configuration as sent, although the cloud keeps its newer one. */
const markSent = ({ lnid, configTime }: StoredConfig) =>
  kvStorage.update<StoredConfig[]>(CONFIG_LIST_KEY, (configs = []) =>
    configs.map(
      (config): StoredConfig =>
        config.lnid === lnid && config.configTime === configTime ? { ...config, hasUpload: true } : config,
    ),
  );

/**
 * Sends the scene and its configuration. It counts as sent with the second part, so it is due again if the application
 * ends in between.
 */
const upload = async (config: StoredConfig, groupId: number) => {
  const list = [{ key: SCENE_KEY, value: sceneOf(config) }];
  const { isUnanswered } = await updateNetworkKvFromNimbo(config, { groupId, list });
  if (!isUnanswered) await setNetworkSceneConfig(config);
};

/**
 * Sends the cloud the settings with which networks were set up on this phone, if it hasn't got them yet and has no
 * newer ones. Returns before they have arrived.
 */
export const syncSceneConfig = async (): Promise<void> => {
  // A new network may just be on its way to the cloud.
  await networkStore.loading;
  await syncEnd();
  const unsentConfigs = await readUnsent();
  const readAccount = () => store.getState().app.nimboAuth?.account;
  const account = readAccount();
  if (!account) return;
  for (const { lnid } of unsentConfigs) {
    const network = networkStore.queryNetwork({ filter: (record) => record.lnid === lnid })[0];
    const groupId = network?.nimboGroupId;
    // The network is another account's, or not in the cloud yet.
    if (!groupId) continue;
    void withTenant(network, async () => {
      // While this waited for its turn, the network may have been configured anew.
      const config = (await readUnsent()).find((otherConfig) => otherConfig.lnid === lnid);
      if (!config) return;
      const hasNewerScene = await isOutdated(config, network);
      if (readAccount() !== account) return;
      await (hasNewerScene ? markSent(config) : upload(config, groupId));
    }).catch((error) => console.log('scene not sent', error));
  }
};
