import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultLineNetItem, IPTV_NAME } from '#/model/scene/config/sceneDefaults';
import { createTelevision } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { positionOf, transSceneIpConfig, vlanRecordName } from '#/model/scene/smart/vlanRecords';
import type { VlanPool } from '#/services/cloud/smartScene';

/** Keeps their marks apart from those of listed businesses. */
const UNLISTED_KEY_BASE = 10_000;

const isTelevision = ({ desc }: VlanPool) => desc === IPTV_NAME;

const isWired = (record: VlanPool) => isTelevision(record) || /^(ALL|WIRED)$/.test(record.networkType ?? '');

/**
 * Turns a VLAN into a wired network that is named after it, because the cloud doesn't list the VLAN as one. `vlans`:
 * all VLANs of the network.
 */
const wiredNetworkOf = (record: VlanPool, vlans: VlanPool[]): SceneBusinessItem => {
  const { networkType = '', swDhcpPoolSn, gwDhcpPoolSn } = record;
  const vlanId = Number(record.vlanId);
  const item = { ...defaultLineNetItem, vlan: `${vlanId}` };
  return {
    ...item,
    key: `VLAN ${vlanId}`,
    keyId: isTelevision(record) ? createTelevision().keyId : UNLISTED_KEY_BASE + vlanId,
    isOpen: true,
    workName: vlanRecordName(vlans, vlanId, `VLAN ${vlanId}`),
    networkType,
    dhcpPosition: positionOf(record),
    dhcpPoolSn: swDhcpPoolSn || gwDhcpPoolSn || '',
    ipRange: transSceneIpConfig(vlans, item),
  };
};

/**
 * Adds the wired VLANs that the list of businesses lacks: television, and all but the last of those with the same name.
 * Their numbers and ports are in use, too.
 */
export const withUnlisted = (vlans: VlanPool[], businesses: SceneBusinessItem[]): SceneBusinessItem[] => {
  const isListed = ({ vlanId }: VlanPool) =>
    businesses.some(({ workType, vlan }) => workType === 'lineNet' && vlan === `${vlanId}`);
  const unlistedVlans = vlans.filter(
    (record) => isWired(record) && !isListed(record) && !isDefaultVlan(Number(record.vlanId)),
  );
  return [...businesses, ...unlistedVlans.map((record) => wiredNetworkOf(record, vlans))];
};
