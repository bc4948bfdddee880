import { I18n } from '#/core/text/I18n';
import { getCommonType } from '#/model/catalog/deviceKinds';
import type { TopoNode } from '#/services/cloud/topology';

/** A device, or a group of devices of one model, as the map shows it. */
export type MapNode = {
  id: string;
  name: string;
  icon: string;
  online: boolean;
  /** Itself and all below it. */
  count: { online: number; all: number };
  children: MapNode[];
  /** Absent for a group. */
  device?: TopoNode;
};

/** More devices than this under one other are gathered by model. */
const MOST_IN_A_BLOCK = 60;

const icons = new Map([
  ['GATEWAY', 'gateway_new'],
  ['AC', 'ac_new'],
  ['SWITCH', 'switch_new'],
  ['AP', 'ap'],
  ['QO', 'wuxianluyou'],
  ['PYK', 'bridge'],
]);
const isInternet = (type: string) => /^(OUT|INTERNET)$/.test(type);
const iconOf = (type = '') => (isInternet(type) ? 'hulianwang' : (icons.get(getCommonType(type)) ?? 'terminal'));

const sum = (children: MapNode[], own: number, ownOnline: number) => ({
  all: children.reduce((all, { count }) => all + count.all, own),
  online: children.reduce((all, { count }) => all + count.online, ownOnline),
});

const byModel = (parent: string, leaves: MapNode[]): MapNode[] => {
  const groups = new Map<string, MapNode[]>();
  for (const leaf of leaves) {
    const model = leaf.device?.productClass ?? '';
    groups.set(model, [...(groups.get(model) ?? []), leaf]);
  }
  return [...groups].map(([model, children]) => {
    const count = sum(children, 0, 0);
    const icon = children[0]?.icon ?? iconOf();
    return { id: `${parent}/${model}`, name: model, icon, online: count.online > 0, count, children };
  });
};

/** The collected tree as the map needs it. */
export const toMapNode = (device: TopoNode, parent = ''): MapNode => {
  const id = device.deviceSn || `${parent}/${device.name ?? ''}`;
  const type = `${device.deviceType ?? device.productType ?? ''}`;
  const all = (device.children ?? []).map((child) => toMapNode(child, id));
  const leaves = all.filter(({ children }) => !children.length);
  const children =
    leaves.length > MOST_IN_A_BLOCK ? [...all.filter((each) => each.children.length), ...byModel(id, leaves)] : all;
  const online = device.onlineStatus === 'ON';
  const counts = isInternet(type) ? 0 : 1;
  return {
    id,
    name: isInternet(type) ? I18n.t('components.internet') : device.name || device.productClass || '',
    icon: iconOf(type),
    online,
    count: sum(children, counts, online ? counts : 0),
    children,
    device,
  };
};

/** What stands open at first: tier by tier from the top, as long as all of it fits a glance. */
export const firstOpen = (root: MapNode, most = 48): Set<string> => {
  const open = new Set<string>();
  let tier = [root];
  let shown = 0;
  while (tier.length) {
    const next = tier.flatMap(({ children }) => children);
    shown += next.length;
    if (shown > most && tier[0] !== root) break;
    for (const { id } of tier) open.add(id);
    tier = next;
  }
  return open;
};
