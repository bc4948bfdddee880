import { kvStorage } from '#/core/storage/kvStorage';
import { networkStore } from '#/model/store/networkStore';

type Entry = { lnid: string; hasUpload?: boolean };

const prune = async (key: string, isDue: (entry: Entry) => boolean) => {
  const kept = (list: Entry[] | undefined) => {
    const known = networkStore.knownLnids();
    // Without any network this may be another account's list.
    if (!known.size || !Array.isArray(list)) return list;
    return list.filter((entry) => known.has(entry.lnid) || isDue(entry));
  };
  const list = await kvStorage.readData<Entry[]>(key).catch(() => undefined);
  if (kept(list)?.length !== list?.length) await kvStorage.update(key, kept);
};

/** Deletes the stored scenes of networks that are gone. Those not sent to the cloud yet stay: they may be another account's. */
export const pruneScenes = async (): Promise<void> => {
  await prune('localSceneCfgList', ({ hasUpload }) => !hasUpload);
  await prune('sceneSelectedList', () => false);
};
