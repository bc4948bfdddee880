import { sumCounts } from '#/model/topology/typeCounts';
import type { NetworkRecord } from './NetworkRecord';

/** Returns the fields with which usage reports describe a network, or {} if `network` isn't a network's record. */
export const buildNetworkRecord = (network: Partial<NetworkRecord> | null | undefined): Record<string, unknown> => {
  if (typeof network?.syncNimboStatus !== 'string') return {};
  const { masterList, productTypeCountList: types = [] } = network;
  const master = masterList?.[0];
  const { ovraCreateNetworkTime, ovraFirst, createNetworkWay } = network;
  const record: Record<string, unknown> = {
    lnid: network.lnid,
    isShared: !!network.isShared,
    nimboGroupId: network.nimboGroupId,
    networkName: network.networkName,
    mainDeviceSn: master ? master.serialNumber : network.mainDeviceSn,
    mainProductClass: master ? master.productClass : network.mainProductClass,
    mainProductType: master ? master.productType : network.mainProductType,
    mainSoftVersion: master?.softwareVersion ?? '',
    mainOnlineStatus: network.mainDeviceSn ? 'ON' : 'OFF',
    networkScene: network.networkScene,
    mainSsid: network.mainSsid,
    syncNimboStatus: network.syncNimboStatus,
  };
  if (typeof ovraCreateNetworkTime === 'number') record.ovraCreateNetworkTime = ovraCreateNetworkTime;
  if (typeof ovraFirst === 'boolean') record.ovraFirst = ovraFirst;
  if (typeof createNetworkWay === 'string') record.createNetworkWay = createNetworkWay;
  if (!types.length) return record;
  for (const { productType, onlineCount, totalCount } of types) {
    record[`${productType}_online`] = onlineCount;
    record[`${productType}_total`] = totalCount;
  }
  const { onlineCount, totalCount } = sumCounts(types);
  return { ...record, onlineCount, totalCount };
};
