import { kvStorage } from '#/core/storage/kvStorage';
import { networkStore } from '#/model/store/networkStore';

type StoredScene = { lnid: string; hasUpload?: boolean };

/** Deletes the entries of networks that are gone from a stored list, except those that `isDue`: still to be sent. */
const pruneList = async (key: string, isDue: (scene: StoredScene) => boolean) => {
  const withoutGone = (list: StoredScene[] | undefined) => {
    const lnids = networkStore.knownLnids();
    // Without any network this may be another account's list.
    if (!lnids.size || !Array.isArray(list)) return list;
    return list.filter((scene) => lnids.has(scene.lnid) || isDue(scene));
  };
  const list = await kvStorage.readData<StoredScene[]>(key).catch(() => undefined);
  if (withoutGone(list)?.length !== list?.length) await kvStorage.update(key, withoutGone);
};

/**
 * Deletes the stored scenes of networks that are gone. Those not sent to the cloud yet stay: they may be another
 * account's.
 */
export const pruneScenes = async (): Promise<void> => {
  await pruneList('localSceneCfgList', ({ hasUpload }) => !hasUpload);
  await pruneList('sceneSelectedList', () => false);
};
