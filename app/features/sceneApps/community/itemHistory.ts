import { ensureSuccess } from '#/core/changes/ensureSuccess';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  COMMUNITY_TAB,
  type CommunityDevice,
  type CommunityKind,
  type CommunityWarning,
  getSmartCommunityItemHistory,
  getSmartCommunityItemInfo,
} from '#/services/cloud/smartCommunity';
import { callInTenant } from '#/services/cloud/tenants';

type Item = CommunityDevice | CommunityWarning;

export const isWarning = (item: Item): item is CommunityWarning => 'handleStatus' in item;

const cloudNameOf = (kind: CommunityKind) =>
  COMMUNITY_TAB.find(({ detailType }) => detailType === kind)?.nimboType ?? '';

/** Returns the device as it is now. A warning only has its address. */
export const readDevice = async (
  network: NetworkRecord,
  kind: CommunityKind,
  item: Item,
): Promise<{ device?: CommunityDevice }> => {
  const ask = () =>
    isWarning(item)
      ? getSmartCommunityItemInfo(network, item)
      : getSmartCommunityItemInfo(network, { deviceType: cloudNameOf(kind), deviceIp: item.deviceIp }, item.id);
  return { device: (await ensureSuccess(callInTenant(network, ask))).itemInfo };
};

/** Reads a page of the times when the device went online and offline. */
export const readHistory = (
  network: NetworkRecord,
  kind: CommunityKind,
  id: string | number,
  page: number,
  size: number,
) => {
  const { nimboGroupId: groupId } = network;
  return callInTenant(network, () =>
    getSmartCommunityItemHistory({ groupId, type: cloudNameOf(kind), id, page, size }),
  );
};
