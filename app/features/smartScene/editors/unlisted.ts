import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultLineNetItem, IPTV_NAME } from '#/model/scene/config/sceneDefaults';
import { newIptv } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { positionOf, transSceneIpConfig, vlanRecordName } from '#/model/scene/smart/vlanRecords';
import type { VlanPool } from '#/services/cloud/smartScene';

/** Keeps their marks apart from those of listed businesses. */
const UNLISTED_KEY_BASE = 10_000;

const unlisted = (vlans: VlanPool[], businesses: SceneBusinessItem[]): SceneBusinessItem[] =>
  vlans.flatMap((record) => {
    const { vlanId, desc, networkType = '', swDhcpPoolSn, gwDhcpPoolSn } = record;
    const vlan = `${vlanId}`;
    const isTelevision = desc === IPTV_NAME;
    const isWired = isTelevision || /^(ALL|WIRED)$/.test(networkType);
    const isListed = businesses.some((item) => item.workType === 'lineNet' && item.vlan === vlan);
    if (!isWired || isListed || isDefaultVlan(Number(vlanId))) return [];
    const item = { ...defaultLineNetItem, vlan };
    return [
      {
        ...item,
        key: `VLAN ${vlan}`,
        keyId: isTelevision ? newIptv().keyId : UNLISTED_KEY_BASE + Number(vlanId),
        isOpen: true,
        workName: vlanRecordName(vlans, Number(vlanId), `VLAN ${vlan}`),
        networkType,
        dhcpPosition: positionOf(record),
        dhcpPoolSn: swDhcpPoolSn || gwDhcpPoolSn || '',
        ipRange: transSceneIpConfig(vlans, item),
      },
    ];
  });

/**
 * Adds the wired VLANs that the list of businesses lacks: television, and all but the last of those with the same name. Their
 * numbers and ports are in use, too.
 */
export const withUnlisted = (vlans: VlanPool[], businesses: SceneBusinessItem[]): SceneBusinessItem[] => [
  ...businesses,
  ...unlisted(vlans, businesses),
];
