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

/** The device as it is now; from a warning only its address leads there. */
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

/** When the device came and went, page by page. */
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
