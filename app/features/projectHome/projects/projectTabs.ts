import { Urls } from '#/core/constants/Urls';
import type { OwnListQuery } from '#/model/sync/readOwnList';
import { isListWhole, syncNetworks, syncShareNetworks } from '#/model/sync/syncNetworks';
import { clearSyncingFlag, isSyncing, syncEnd } from '#/model/sync/syncRun';
import { demand } from '#/services/cloud/cloudCall';
import { getShareNetworkList } from '#/services/cloud/networkSharing';
import { readProjects } from './projectLists';

export const OWN = 0;
export const SHARED = 1;

export type TabIndex = typeof OWN | typeof SHARED;

/** The user's own projects, or those that others share with him. */
type ProjectTab = {
  /** Whether the cloud has returned all of them. */
  isWhole: () => boolean;
  renew: () => Promise<void>;
  isEmpty: () => boolean;
  /** Throws if the cloud doesn't answer: a synchronisation doesn't report that. */
  checkCloud: () => Promise<void>;
};

const ownProjects: ProjectTab = {
  isEmpty: () => !readProjects().own.length,
  isWhole: () => isListWhole('own'),
  /** Also waits for a synchronisation that was under way. */
  renew: async () => {
    await syncNetworks();
    await syncEnd();
    await syncShareNetworks();
  },
  checkCloud: async () => {
    const { groupList } = await demand<{ groupList: object[] }>({
      via: 'direct',
      method: 'POST',
      route: Urls.nimboPath.networkList,
      data: { ovra: true, perPage: 1 } satisfies OwnListQuery,
    });
    // The synchronisation has failed, but now the cloud answers.
    if (groupList?.length && !readProjects().own.length) await syncNetworks();
  },
};

const sharedProjects: ProjectTab = {
  isEmpty: () => !readProjects().shared.length,
  isWhole: () => isListWhole('shared'),
  /** Puts off the synchronisation of own projects, which may take long. */
  renew: async () => {
    const wasSyncing = isSyncing();
    clearSyncingFlag();
    await syncShareNetworks();
    if (wasSyncing) void syncNetworks();
  },
  checkCloud: async () => {
    const { success, msg } = await getShareNetworkList();
    if (!success) throw new Error(msg);
  },
};

export const projectTabs = [ownProjects, sharedProjects] as const;
