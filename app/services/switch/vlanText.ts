import { I18n } from '#/core/text/I18n';

const VLAN_LIST = /^\d{1,4}([,-]\d{1,4})*$/;
const isVlan = (text: string) => /^[1-9]\d*$/.test(text) && Number(text) <= 4094;

/** Whether a list of permitted VLANs, "1,10-20", is well formed. A range may run downwards. */
export const checkAllowVlan = (value: string | number): { success: boolean; msg: string } => {
  const text = String(value).replace(/\s+\n/g, '');
  const refused = (key: string) => ({ success: false, msg: I18n.t(key) });
  if (!text) return refused('utils.permitVlanCanNotEmpty');
  const isGood =
    VLAN_LIST.test(text) &&
    text.split(',').every((part) => {
      const ends = part.split('-');
      return ends.length <= 2 && ends.every(isVlan);
    });
  return isGood ? { success: true, msg: '' } : refused('utils.input4094IntData');
};

type VlanList = string | number | (string | number)[] | null | undefined;

/** The VLANs of such a list, sorted. A range that runs downwards holds none. */
export const expandVlanList = (value: VlanList): number[] => {
  const items = Array.isArray(value) ? value : value ? String(value).split(',') : [];
  return items
    .flatMap((item) => {
      const [first = 0, last = first] = String(item)
        .split('-')
        .map((text) => Number.parseInt(text, 10) || 0);
      return Array.from({ length: Math.max(last - first + 1, 0) }, (_, i) => first + i);
    })
    .filter((vlan) => vlan > 0)
    .sort((a, b) => a - b);
};

/** All VLANs of a list, each once. A range may run downwards. */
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
    const last = ranges.at(-1);
    if (last && vlan === last[1] + 1) last[1] = vlan;
    else ranges.push([vlan, vlan]);
  }
  return ranges.map(([first, last]) => (first === last ? `${first}` : `${first}-${last}`)).join(',');
};

/** The same for what a port's record holds: a list, or text. */
export const toraExNumVlan = (list: VlanList): string => numExTora(expandVlanList(list));
