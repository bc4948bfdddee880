import { listShareNetworks } from '#/model/share/listShareNetworks';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getShareNetworkList } from '#/services/cloud/networkSharing';
import { setDevices } from './setDevices';
import type { SyncRun } from './syncRun';
import { type CloudGroup, knownLnids, takeGroups } from './takeGroups';
import { asUnlisted, strikeListed, type Unlisted } from './unlisted';

type SharedGroup = CloudGroup & {
  groupName: string;
  tenantId: number;
  tenantName?: string;
  netOptimizeType?: string;
  extendGroup?: unknown;
  devTypeDetail?: { productType: string; onCount: number; totalCount: number }[];
};

const fill = (group: SharedGroup, record: NetworkRecord) => {
  const { tenantId, tenantName, groupName, netOptimizeType, extendGroup, devTypeDetail } = group;
  Object.assign(record, { tenantId, tenantName, networkName: groupName, isTolvarDemo: !!extendGroup, extendGroup });
  if (netOptimizeType) record.sceneType = netOptimizeType;
  const details = devTypeDetail?.map(({ productType: type, onCount: onlineCount, totalCount }) => ({
    type,
    onlineCount,
    totalCount,
  }));
  setDevices(record, details, false);
};

/**
 * Takes over the list of networks that others share. Gives those that are not on it any more, with what is left of
 * `unlisted`; nothing when the list could not be read.
 */
export const pullShared = async (run: SyncRun, unlisted: Unlisted): Promise<Unlisted | undefined> => {
  const known = knownLnids();
  const shared = asUnlisted([...networkStore.networkListShareToMap('SYNCOK').values(), ...listShareNetworks()]);
  const reply = await getShareNetworkList();
  if (run.over || !reply.success || !Array.isArray(reply.groups)) return undefined;
  const groups = reply.groups as SharedGroup[];
  await takeGroups(groups, fill, known, new Map(), run);
  if (!run.over) void networkStore.flushDb();
  const left: Unlisted = new Map([...shared, ...unlisted]);
  strikeListed(left, groups);
  return left;
};
