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

/** Returns a device as it is now. `item`: the device itself, or a warning, which has only the device's address. */
export const readDevice = async (
  network: NetworkRecord,
  kind: CommunityKind,
  item: Item,
): Promise<{ device?: CommunityDevice }> => {
  const requestDevice = () => {
    if (isWarning(item)) return getSmartCommunityItemInfo(network, item);
    return getSmartCommunityItemInfo(network, { deviceType: cloudNameOf(kind), deviceIp: item.deviceIp }, item.id);
  };
  const { itemInfo } = await ensureSuccess(callInTenant(network, requestDevice));
  return { device: itemInfo };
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
