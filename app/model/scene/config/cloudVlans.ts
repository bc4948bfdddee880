import { cacuIpNum, cacuStartEndIpNum } from '#/core/helpers/ipv4';
import { addressesOf, flowCfgOf, limitOf } from '../needs/limitRules';
import type { SceneDeviceConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { IpRange, SceneBusinessItem, SelectedDevice } from './SceneWorkConfig';
import { INNER_VLAN } from './sceneDefaults';

/** What the cloud has read from the devices: the gateway's settings, and the network's VLANs. */
export type CloudSource = { gateway: SceneDeviceConfig; vlans: SceneVlanDhcpConf[] };

export const isDefaultVlan = (vlanId: number | undefined) => vlanId === 1 || vlanId === INNER_VLAN;

const rowOf = ({ vlans }: CloudSource, vlanId: number) =>
  vlans.find((row) => (vlanId === 1 ? isDefaultVlan(row.vlanId) : row.vlanId === vlanId));

/**
 * Returns the name of a VLAN, or `otherwise`. The default VLAN's name doesn't count, because it belongs to no single
 * business.
 */
export const vlanNameOf = (source: CloudSource, vlanId: number, otherwise: string): string =>
  (vlanId !== 1 && rowOf(source, vlanId)?.desc) || otherwise;

/** Returns the addresses of a VLAN as forms show them. */
export const rangeOf = (row?: SceneVlanDhcpConf): IpRange => {
  const isOnSwitch = !!row?.swDhcpPoolSn;
  const [address, mask, first, last] = isOnSwitch
    ? [row.swSviIpAddr, row.swSviMask, row.swDhcpIpStart, row.swDhcpIpEnd]
    : [row?.gwSviIpAddr, row?.gwSviMask, row?.gwDhcpIpStart, row?.gwDhcpIpEnd];
  const netMask = mask || '255.255.255.0';
  const poolSize = cacuStartEndIpNum(first ?? '', last ?? '');
  // `cacuIpNum` also counts the address of the subnet itself.
  const hostCount = cacuIpNum(netMask) - 1;
  return {
    ipaddr: address || first || '',
    ...(first && { first }),
    ipNum: `${poolSize > 0 ? poolSize : hostCount}`,
    netMask,
    vuMac: row?.vuxLanMac ?? '',
  };
};

/**
 * Returns a Wi-Fi or wired network (`item`) with what the devices have now for this VLAN: addresses, speed limit, and
 * whether it reaches the Internet and other VLANs.
 */
export const businessAsConfigured = (
  source: CloudSource,
  vlanId: number,
  item: SceneBusinessItem,
): SceneBusinessItem => {
  const { vlanAclConf, gwFlowIpPolicyReq, gwAuthFlowPolicyReq } = source.gateway;
  const row = rowOf(source, vlanId);
  const limit = row && limitOf(gwFlowIpPolicyReq ?? [], addressesOf(row));
  const isLimiting = gwAuthFlowPolicyReq?.[0]?.enable !== false;
  return {
    ...item,
    isOpen: true,
    vlan: `${vlanId}`,
    canGotoExtNet: !vlanAclConf?.rejectWanVlanIds?.includes(vlanId),
    canGotoOtherLan: !vlanAclConf?.rejectLanVlanIds?.includes(vlanId),
    dhcpPosition: row?.swDhcpPoolSn ? 'SW' : 'GW',
    dhcpPoolSn: row?.swDhcpPoolSn || row?.gwDhcpPoolSn || '',
    ipRange: rangeOf(row),
    flowCfg: flowCfgOf(limit, item.flowCfg, isLimiting),
  };
};

/** Returns the switches that have ports in a VLAN. */
export const switchesOf = ({ swPortList }: SceneVlanDhcpConf): SelectedDevice[] =>
  (swPortList ?? []).map(({ sn, list }) => ({ serialNumber: sn, selectPortList: list ?? [] }));

/** Returns the gateway, with marks on its ports that are in a VLAN. */
export const markedGatewayFor = ({ vuVlanPortList }: SceneVlanDhcpConf, { gateway }: CloudSource): SelectedDevice[] => {
  const marks = vuVlanPortList?.[0]?.port ?? [];
  return [{ serialNumber: gateway.sn, vuPorts: marks.map((mark) => (`${mark}` === '-1' ? 1 : 0)) }];
};
