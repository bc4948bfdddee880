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

/** The device itself; of a warning only its address leads there. */
export const readDevice = async (network: NetworkRecord, item: Item): Promise<{ device?: CommunityDevice }> => {
  if (!isWarning(item)) return { device: item };
  const { itemInfo, ...answer } = await callInTenant(network, () => getSmartCommunityItemInfo(network, item));
  return { ...answer, device: itemInfo };
};

/** When the device came and went, page by page. */
export const readHistory = (
  network: NetworkRecord,
  kind: CommunityKind,
  id: string | number,
  page: number,
  size: number,
) => {
  const type = COMMUNITY_TAB.find(({ detailType }) => detailType === kind)?.nimboType ?? '';
  const { nimboGroupId: groupId } = network;
  return callInTenant(network, () => getSmartCommunityItemHistory({ groupId, type, id, page, size }));
};
