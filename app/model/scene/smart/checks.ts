import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type { VlanPool } from '#/services/cloud/smartScene';
import { isDefaultVlan } from '../config/cloudVlans';
import type { Outcome } from './asking';
import type { BusinessInVlan } from './businessesInVlans';

type Item = Pick<BusinessInVlan, 'vlan' | 'ipRange'>;

const overlaps = ({ ipRange: { ipaddr, netMask } }: Item, address?: string, mask?: string): boolean =>
  !!ipaddr && !!address && !!mask && isRepeatIPAddress(ipaddr, netMask, address, mask);

/** Whether the addresses of a business don't overlap those of the default LAN. */
export const basicCheck = (item: Item, vlans: VlanPool[] = []): boolean => {
  const lan = vlans.find(
    (vlanRecord) => isDefaultVlan(Number(vlanRecord.vlanId)) && (vlanRecord.gwSviIpAddr || vlanRecord.swSviIpAddr),
  );
  if (!lan || item.vlan === '1') return true;
  return !overlaps(item, lan.gwSviIpAddr, lan.gwSviMask) && !overlaps(item, lan.swSviIpAddr, lan.swSviMask);
};

/** Checks that they don't overlap those of VLANs without a business either. */
export const checkUnusedVlan = (item: Item, unused: VlanPool[] = []): Outcome => {
  const clash = unused.find((vlanRecord) => {
    const [address, mask] = vlanRecord.gwSviIpAddr
      ? [vlanRecord.gwSviIpAddr, vlanRecord.gwSviMask]
      : [vlanRecord.swSviIpAddr, vlanRecord.swSviMask];
    return `${vlanRecord.vlanId}` !== item.vlan && overlaps(item, address, mask);
  });
  return clash ? { code: -1, msg: I18n.t('NetSceneSmart.hasSameIp', { vlanId: clash.vlanId }) } : { code: 0, msg: '' };
};
