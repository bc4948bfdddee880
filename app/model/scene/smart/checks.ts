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
  const defaultLan = vlans.find(
    ({ vlanId, gwSviIpAddr, swSviIpAddr }) => isDefaultVlan(Number(vlanId)) && (gwSviIpAddr || swSviIpAddr),
  );
  if (!defaultLan || item.vlan === '1') return true;
  const { gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask } = defaultLan;
  return !overlaps(item, gwSviIpAddr, gwSviMask) && !overlaps(item, swSviIpAddr, swSviMask);
};

/** Checks that the addresses of a business don't overlap those of VLANs without a business either. */
export const checkUnusedVlan = (item: Item, unusedVlans: VlanPool[] = []): Outcome => {
  const overlap = unusedVlans.find(({ vlanId, gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask }) => {
    if (`${vlanId}` === item.vlan) return false;
    return gwSviIpAddr ? overlaps(item, gwSviIpAddr, gwSviMask) : overlaps(item, swSviIpAddr, swSviMask);
  });
  return overlap
    ? { code: -1, msg: I18n.t('NetSceneSmart.hasSameIp', { vlanId: overlap.vlanId }) }
    : { code: 0, msg: '' };
};
