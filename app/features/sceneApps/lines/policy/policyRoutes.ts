import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { demand, demandDone, readVlans } from '#/model/scene/smart/asking';
import { setPolicyRouter } from '#/model/scene/smart/setPolicyRouter';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import type { WanLine } from '#/services/cloud/monitor';
import { getSmartScenePolicyRouter, type PolicyRouteEntry } from '#/services/cloud/smartSceneFlow';
import { gatewaySn, readLines } from '../internetLines';

/** A range of addresses in the network. */
type Range = Pick<PolicyRouteEntry, 'lanIp' | 'lanMask' | 'lanDesc'>;

/** `wanAlias`: the line that it takes; empty: any. */
export type Segment = Range & { wanAlias: string };

export type PolicyPlan = { segments: Segment[]; lines: WanLine[] };

export const readRoutes = async (network: NetworkRecord): Promise<PolicyRouteEntry[]> =>
  demandList((await demand(network, getSmartScenePolicyRouter)).list);

/** A part of a range, such as one computer, is a range of its own. */
const isOf = (route: Range, { lanIp, lanMask }: Range) =>
  route.lanIp === lanIp || (route.lanMask === lanMask && isRepeatIPAddress(route.lanIp, route.lanMask, lanIp, lanMask));

/** The network's ranges, and those that have a line of their own though they are gone. */
const segmentsOf = (ranges: Range[], routes: PolicyRouteEntry[]): Segment[] => {
  const known: Range[] = [];
  for (const { lanIp, lanMask, lanDesc } of [...ranges, ...routes]) {
    const range = { lanIp, lanMask, lanDesc };
    if (!known.some((one) => isOf(range, one))) known.push(range);
  }
  return known.map((range) => ({
    ...range,
    wanAlias: routes.filter((route) => isOf(route, range)).at(-1)?.wanAlias ?? '',
  }));
};

export const readPolicyPlan = async (network: NetworkRecord): Promise<PolicyPlan> => {
  const [vlans, { lines }, routes] = await Promise.all([
    readVlans(network, true),
    readLines(network),
    readRoutes(network),
  ]);
  const ranges = vlans.flatMap((vlan) => {
    const [lanIp, lanMask] = vlan.gwSviIpAddr ? [vlan.gwSviIpAddr, vlan.gwSviMask] : [vlan.swSviIpAddr, vlan.swSviMask];
    return lanIp && lanMask ? [{ lanIp, lanMask, lanDesc: vlan.desc ?? `VLAN ${vlan.vlanId}` }] : [];
  });
  // One without an address leads nowhere now.
  return { segments: segmentsOf(ranges, routes), lines: lines.filter(({ alias, ip }) => alias && ip) };
};

const set = async (network: NetworkRecord, routes: PolicyRouteEntry[]): Promise<void> => {
  demandDone(await setPolicyRouter(network, routes));
};

/** `line`: undefined for any. */
export type RouteChange = { segment: Segment; line?: WanLine };

/** Gives these ranges other lines and leaves all others as they are. Gives how many have a line of their own then. */
export const changeRoutes = async (network: NetworkRecord, changes: RouteChange[]): Promise<{ left: number }> => {
  const sn = gatewaySn(network);
  const isChanged = (route: PolicyRouteEntry) => changes.some(({ segment }) => isOf(route, segment));
  const routes = await readRoutes(network);
  const others = routes.filter((route) => !isChanged(route));
  const added = changes.flatMap(({ segment: { lanIp, lanMask, lanDesc }, line }) =>
    line ? [{ sn, wanAlias: line.alias, wanIp: line.ip, lanIp, lanMask, lanDesc }] : [],
  );
  // The former line of a range would stay beside its new one.
  const put = async (changed: PolicyRouteEntry[]) => {
    await set(network, others);
    if (changed.length) await set(network, [...others, ...changed]);
  };
  try {
    await put(added);
  } catch (error) {
    // Better the line that a range had than none.
    await put(routes.filter(isChanged)).catch(() => {});
    throw error;
  }
  return { left: others.length + added.length };
};

export const endRoutes = (network: NetworkRecord) => set(network, []);
