import { cacuStartEndIpNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type { VlanPool } from '#/services/cloud/smartScene';
import { isDefaultVlan } from '../config/cloudVlans';
import type { IpRange } from '../config/SceneWorkConfig';

// Reads the record of a VLAN for the business that uses it.

type Position = 'GW' | 'SW';

/** Here `ipaddr` is the first address that is given out. In a scene's configuration it is the interface's own. */
type PoolRange = IpRange & { dhcpPosition?: Position };

/**
 * Returns the record of a VLAN, or undefined if there is none. The default VLAN has two numbers, and only one
 * of them has the addresses.
 */
export const recordOf = (vlans: VlanPool[], vlan: number | string | undefined): VlanPool | undefined => {
  if (Number(vlan) !== 1) return vlans.find(({ vlanId }) => Number(vlanId) === Number(vlan));
  return vlans.find(
    ({ vlanId, gwDhcpPoolSn, swDhcpPoolSn }) => isDefaultVlan(Number(vlanId)) && (gwDhcpPoolSn || swDhcpPoolSn),
  );
};

/** Returns whether the gateway or a switch gives out the addresses of a VLAN. */
export const positionOf = (record?: VlanPool): Position => (record?.swDhcpPoolSn ? 'SW' : 'GW');

/** Returns the name of a VLAN, or `otherwise` if it has none that users know. */
export const vlanRecordName = (vlans: VlanPool[], vlan: number, otherwise?: string): string => {
  const desc = vlans.find(({ vlanId }) => Number(vlanId) === vlan)?.desc;
  // Users don't know the devices' own names for their pools.
  return (desc && !desc.startsWith('pool_') ? desc : otherwise) || I18n.t('sceneConfig.unnamedWork');
};

const noRange: IpRange = { ipaddr: '', ipNum: '254', netMask: '255.255.255.0', vuMac: '' };

/**
 * Returns `ipRange` with the addresses that clients get in the VLAN: the first one (empty if there are none), how many,
 * and the mask. `position`: reads the addresses of the gateway ("GW") or of a switch ("SW"), even if it doesn't give
 * them out now.
 */
export const transSceneIpConfig = (
  vlans: VlanPool[],
  { vlan, ipRange = noRange }: { vlan?: string; ipRange?: IpRange },
  position?: Position,
): PoolRange => {
  const record = recordOf(vlans, vlan);
  const dhcpPosition = position ?? positionOf(record);
  const [first, last, netMask] =
    dhcpPosition === 'SW'
      ? [record?.swDhcpIpStart, record?.swDhcpIpEnd, record?.swSviMask]
      : [record?.gwDhcpIpStart, record?.gwDhcpIpEnd, record?.gwSviMask];
  return {
    ...ipRange,
    ipaddr: first || '',
    ipNum: `${cacuStartEndIpNum(first || '192.168.1.1', last || '192.168.1.254')}`,
    netMask: netMask || '255.255.255.0',
    vuMac: record?.vuxLanMac || '',
    dhcpPosition,
  };
};
