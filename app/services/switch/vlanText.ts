import { I18n } from '#/core/text/I18n';

const VLAN_LIST = /^\d{1,4}([,-]\d{1,4})*$/;
const isVlan = (text: string) => /^[1-9]\d*$/.test(text) && Number(text) <= 4094;

/** Whether a list of permitted VLANs, "1,10-20", is well formed. A range may run downwards. */
export const checkAllowVlan = (value: string | number): { success: boolean; msg: string } => {
  const text = String(value).replace(/\s+\n/g, '');
  if (!text) return { success: false, msg: I18n.t('utils.permitVlanCanNotEmpty') };
  const isVlanOrRange = (part: string) => {
    const ends = part.split('-');
    return ends.length <= 2 && ends.every(isVlan);
  };
  const isWellFormed = VLAN_LIST.test(text) && text.split(',').every(isVlanOrRange);
  return isWellFormed ? { success: true, msg: '' } : { success: false, msg: I18n.t('utils.input4094IntData') };
};

type VlanList = string | number | (string | number)[] | null | undefined;

/** Returns the VLANs of a list such as "1-3,7": 1, 2, 3 and 7. A range that runs downwards holds none. */
export const expandVlanList = (list: VlanList): number[] => {
  const parts = Array.isArray(list) ? list : `${list || ''}`.split(',');
  const vlans: number[] = [];
  for (const part of parts) {
    const [first = 0, last = first] = `${part}`.split('-').map((text) => Number.parseInt(text, 10) || 0);
    for (let vlan = Math.max(first, 1); vlan <= last; vlan++) vlans.push(vlan);
  }
  return vlans.sort((a, b) => a - b);
};

/** Returns all VLANs of a list, each once. A range may run downwards. */
export const vlansIn = (list: VlanList): number[] => {
  const parts = [list ?? ''].flat().flatMap((item) => `${item}`.replace(/\s/g, '').split(','));
  const ranges = parts.map((part) => {
    const [first = '', last] = part.split('-');
    return last && Number(last) < Number(first) ? `${last}-${first}` : part;
  });
  return [...new Set(expandVlanList(ranges.filter(Boolean)))];
};

/** Returns a text such as "1-3,5". */
export const numExTora = (vlans: (string | number)[]): string => {
  const ranges: [number, number][] = [];
  for (const vlan of [...new Set(vlans.map(Number))].sort((a, b) => a - b)) {
    const lastRange = ranges.at(-1);
    if (lastRange && vlan === lastRange[1] + 1) lastRange[1] = vlan;
    else ranges.push([vlan, vlan]);
  }
  return ranges.map(([first, last]) => (first === last ? `${first}` : `${first}-${last}`)).join(',');
};

/** Returns what a port's record holds, a list or text, as a text such as "1-3,5". */
export const toraExNumVlan = (list: VlanList): string => numExTora(expandVlanList(list));
