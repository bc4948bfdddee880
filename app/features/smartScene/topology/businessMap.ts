import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type BusinessAbnormality,
  type BusinessDetail,
  type BusinessMapEntry,
  getSmartSceneBusinessDetail,
  resolveSmartSceneWarn,
} from '#/services/cloud/businessMap';
import { callInTenant } from '#/services/cloud/tenants';
import type { VirtualDevice } from '#/services/cloud/topology';

// Reads a network's VLANs from the cloud's map.

export const mapKey = ({ lnid }: NetworkRecord) => ['business map', lnid];
export const detailKey = (network: NetworkRecord, vlan: number) => [...mapKey(network), 'VLAN', vlan];

export const isFaulty = ({ status }: BusinessMapEntry) => status?.toLowerCase() === 'abnormal';

/** Reads a VLAN's addresses, faults, Wi-Fis and devices. */
export const readDetail = async (network: NetworkRecord, vlan: number): Promise<BusinessDetail> => {
  const reply = await atCloud(network, (groupId) => getSmartSceneBusinessDetail(groupId, vlan));
  const { dhcpInfo, abnormalList, wirelessInfo, deviceList } = reply;
  if (abnormalList) {
    const attributes = { vlanId: vlan, abnormalMsg: JSON.stringify(abnormalList) };
    trackEvent(eventRecords.evUploadBusiWarnInfo, attributes, { network });
  }
  return {
    dhcpInfo: dhcpInfo ?? [],
    abnormalList: abnormalList ?? [],
    wirelessInfo: wirelessInfo ?? [],
    deviceList: deviceList ?? [],
  };
};

/** A device on the map. Its fields depend on where it was found. */
export type MapDevice = {
  commonType?: string;
  productClass?: string;
  serialNumber?: string;
  mac?: string;
  localIp?: string;
  /** Its ports in the VLAN. `port` counts from 0 at switches, from 1 at gateways. */
  portList?: { port: number; status: string }[];
  abnormalList?: BusinessAbnormality[];
};

/** Finds a device among the unmanaged ones, then the members of the VLAN, which have ports, then all devices. */
export const findDevice = (
  sn: string,
  nodes: VirtualDevice[],
  members: BusinessDetail['deviceList'],
  devices: DeviceRecord[],
): MapDevice => {
  const node = nodes.find(({ nodeSn, swType }) => nodeSn === sn && swType === 'FOOL');
  if (node) return { ...node, commonType: node.swType, productClass: 'UNKNOWN' };
  const member = members.find((otherMember) => otherMember.sn === sn);
  if (member) return { ...member, serialNumber: sn };
  return devices.find(({ serialNumber }) => serialNumber === sn) ?? {};
};

/** Lets the cloud repair a fault in a VLAN. Throws if the fault is still there afterwards. */
export const repair = async (network: NetworkRecord, vlanId: number, fault: BusinessAbnormality): Promise<void> => {
  const { desc: _desc, advise: _advise, ...faultId } = fault;
  const request = { ...faultId, group_id: network.nimboGroupId, vlanId };
  const result = await callInTenant(network, () =>
    resolveSmartSceneWarn(request as Parameters<typeof resolveSmartSceneWarn>[0]),
  );
  trackEvent(eventRecords.evClickResolveBusiWarn, { ...result, ...fault }, { network });
  if (result.success) return;
  // The answer may be lost, or another user may have repaired it.
  const isSameFault = ({ type, sn }: BusinessAbnormality) => type === fault.type && sn === fault.sn;
  const hasFault = await readDetail(network, vlanId).then(
    ({ abnormalList }) => abnormalList.some(isSameFault),
    () => true,
  );
  if (hasFault) throw new Error(result.msg || I18n.t('SmartSceneBusinessTopo.doWarnFail'));
};
