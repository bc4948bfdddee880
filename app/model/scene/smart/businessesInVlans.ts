import type { VlanPool } from '#/services/cloud/smartScene';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { IPTV_NAME } from '../config/sceneDefaults';

// Finds out who else is in a VLAN.

/** The part of a business that concerns its VLAN. Television has one, too. */
export type BusinessInVlan = Pick<SceneBusinessItem, 'key' | 'keyId' | 'vlan' | 'workName' | 'ipRange' | 'isOpen'> &
  Partial<
    Pick<
      SceneBusinessItem,
      'workType' | 'wireCfg' | 'flowCfg' | 'canGotoOtherLan' | 'dhcpPosition' | 'dhcpPoolSn' | 'networkType'
    >
  >;

/** Returns the businesses in a VLAN, without the one that has this key. */
export const otherBusinessesIn = (
  vlan: string | undefined,
  { key }: Pick<BusinessInVlan, 'key'>,
  allBusinesses: BusinessInVlan[],
): BusinessInVlan[] =>
  allBusinesses.filter((business) => business.key !== key && business.isOpen && `${business.vlan}` === `${vlan}`);

const otherUses = { wireless: ['WIRED', 'ALL'], lineNet: ['WIRELESS', 'ALL'] };

/**
 * Whether the record of a VLAN says that other kinds of businesses use it, too. The list of businesses doesn't show
 * that: it has wired VLANs with the same name only once, and lacks television.
 */
export const hasOtherUse = (
  { networkType = '', desc }: VlanPool,
  { workType }: Pick<BusinessInVlan, 'workType'>,
): boolean => !!workType && (desc === IPTV_NAME || otherUses[workType].includes(networkType));
