import { cacuIpNum, cacuStartEndIpNum } from '#/core/helpers/ipv4';
import type { SceneDeviceConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { FlowCfg, IpRange, SceneBusinessItem, SelectedDevice } from './SceneWorkConfig';
import { INNER_VLAN } from './sceneDefaults';

/** What the cloud has read from the devices: the gateway's share, and the network's VLANs. */
export type CloudSource = { gateway: SceneDeviceConfig; vlans: SceneVlanDhcpConf[] };

export const isDefaultVlan = (vlanId: number | undefined) => vlanId === 1 || vlanId === INNER_VLAN;

const rowOf = ({ vlans }: CloudSource, vlanId: number) =>
  vlans.find((row) => (vlanId === 1 ? isDefaultVlan(row.vlanId) : row.vlanId === vlanId));

/** All use the default VLAN, so its name is nobody's. */
export const vlanNameOf = (source: CloudSource, vlanId: number, otherwise: string): string =>
  (vlanId !== 1 && rowOf(source, vlanId)?.desc) || otherwise;

export const rangeOf = (row?: SceneVlanDhcpConf): IpRange => {
  const [address, mask, first, last] = row?.swDhcpPoolSn
    ? [row.swSviIpAddr, row.swSviMask, row.swDhcpIpStart, row.swDhcpIpEnd]
    : [row?.gwSviIpAddr, row?.gwSviMask, row?.gwDhcpIpStart, row?.gwDhcpIpEnd];
  const netMask = mask || '255.255.255.0';
  const count = cacuStartEndIpNum(first ?? '', last ?? '');
  return {
    ipaddr: address || first || '',
    ipNum: `${count > 0 ? count : cacuIpNum(netMask) - 1}`,
    netMask,
    vuMac: row?.vuxLanMac ?? '',
  };
};

/** 0 or nothing: not set. */
export const megabits = (kilobits: number | null | undefined, otherwise: string) =>
  `${Math.trunc((kilobits ?? 0) / 1000) || otherwise}`;

const flowOf = ({ gateway }: CloudSource, first: string | undefined, before: FlowCfg): FlowCfg => {
  const policy = gateway.gwFlowIpPolicyReq?.find(({ ipStart }) => ipStart === first);
  if (!policy) return { ...before, isLimit: false };
  return {
    enable: policy.isEnable,
    isLimit: policy.isEnable,
    mode: policy.mode,
    downRateG: megabits(policy.minAllDownRate, before.downRateG),
    upRateG: megabits(policy.minAllUpRate, before.upRateG),
    downRate: megabits(policy.maxAllDownRate, before.downRate),
    upRate: megabits(policy.maxAllUpRate, before.upRate),
  };
};

/** An item as the devices have it in this VLAN. */
export const asConfigured = (source: CloudSource, vlanId: number, item: SceneBusinessItem): SceneBusinessItem => {
  const { rejectWanVlanIds, rejectLanVlanIds } = source.gateway.vlanAclConf ?? {};
  const row = rowOf(source, vlanId);
  const ipRange = rangeOf(row);
  return {
    ...item,
    isOpen: true,
    vlan: `${vlanId}`,
    canGotoExtNet: !rejectWanVlanIds?.includes(vlanId),
    canGotoOtherLan: !rejectLanVlanIds?.includes(vlanId),
    dhcpPosition: row?.swDhcpPoolSn ? 'SW' : 'GW',
    dhcpPoolSn: row?.swDhcpPoolSn || row?.gwDhcpPoolSn || '',
    ipRange,
    flowCfg: flowOf(source, row?.gwDhcpIpStart || row?.swDhcpIpStart || ipRange.ipaddr, item.flowCfg),
  };
};

/** The switches whose ports are in the VLAN. */
export const switchesIn = ({ swPortList }: SceneVlanDhcpConf): SelectedDevice[] =>
  (swPortList ?? []).map(({ sn, list }) => ({ serialNumber: sn, selectPortList: list ?? [] }));

/** The gateway, with its ports that are in the VLAN. */
export const gatewayOfVlan = ({ vuVlanPortList }: SceneVlanDhcpConf, { gateway }: CloudSource): SelectedDevice[] => {
  const marks = vuVlanPortList?.[0]?.port ?? [];
  return [{ serialNumber: gateway.sn, vuPorts: marks.map((mark) => (`${mark}` === '-1' ? 1 : 0)) }];
};
