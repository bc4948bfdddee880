import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { atCloud } from '#/model/cloud/atCloud';
import { demandGateway } from '#/model/devices/gatewaySnOf';
import { keyOfNetwork } from '#/model/readKeys';
import { readVlanPools } from '#/model/scene/smart/asking';
import { writeRoutes } from '#/model/scene/smart/writeRoutes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import type { WanLine } from '#/services/cloud/monitor';
import { getSmartScenePolicyRouter, type PolicyRouteEntry } from '#/services/cloud/smartSceneFlow';
import { readLines } from '../internetLines';

export const policyRoutesKey = keyOfNetwork('policyRoutes');

/** A range of addresses in the network. */
type Range = Pick<PolicyRouteEntry, 'lanIp' | 'lanMask' | 'lanDesc'>;

/** Whether a line no longer exists. If there are no lines at all, the gateway is only offline. */
export const isGone = (lines: WanLine[], name: string): boolean =>
  lines.length > 0 && !lines.some(({ alias }) => alias === name);

/** `wanAlias`: the line that it takes; empty: any. */
export type Segment = Range & { wanAlias: string };

/** `gone`: lines that no longer exist, but are still assigned to a range. */
export type PolicyPlan = { segments: Segment[]; lines: WanLine[]; gone: string[] };

export const readRoutes = async (network: NetworkRecord): Promise<PolicyRouteEntry[]> =>
  demandList((await atCloud(network, getSmartScenePolicyRouter)).list);

/** Whether a route is for this range. A part of it, such as one computer, is a range of its own. */
const isOf = (route: Range, { lanIp, lanMask }: Range) =>
  route.lanIp === lanIp || (route.lanMask === lanMask && isRepeatIPAddress(route.lanIp, route.lanMask, lanIp, lanMask));

/** Returns the network's ranges, and former ones that still have a line of their own. */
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
    readVlanPools(network, true),
    readLines(network),
    readRoutes(network),
  ]);
  const ranges = vlans.flatMap((vlan) => {
    const [lanIp, lanMask] = vlan.gwSviIpAddr ? [vlan.gwSviIpAddr, vlan.gwSviMask] : [vlan.swSviIpAddr, vlan.swSviMask];
    return lanIp && lanMask ? [{ lanIp, lanMask, lanDesc: vlan.desc ?? `VLAN ${vlan.vlanId}` }] : [];
  });
  const gone = routes.map(({ wanAlias }) => wanAlias).filter((name) => isGone(lines, name));
  // A line without an address has no Internet now.
  return { segments: segmentsOf(ranges, routes), lines: lines.filter(({ alias, ip }) => alias && ip), gone };
};

/** `line`: undefined for any. */
export type RouteChange = { segment: Segment; line?: WanLine };

/** Changes the lines of these ranges. Returns how many ranges have their own line then. */
export const changeRoutes = async (network: NetworkRecord, changes: RouteChange[]): Promise<{ left: number }> => {
  const sn = demandGateway(network);
  const routes = await readRoutes(network);
  const wanted = changes.flatMap(({ segment: { lanIp, lanMask, lanDesc }, line }) =>
    line ? [{ sn, wanAlias: line.alias, wanIp: line.ip, lanIp, lanMask, lanDesc }] : [],
  );
  const isIn = (list: PolicyRouteEntry[]) => (route: PolicyRouteEntry) =>
    list.some(({ lanIp, wanIp }) => lanIp === route.lanIp && wanIp === route.wanIp);
  const changed = routes.filter((route) => changes.some(({ segment }) => isOf(route, segment)));
  const missing = wanted.filter((route) => !isIn(changed)(route));
  const formerRoutes = changed.filter((route) => !isIn(wanted)(route));
  await writeRoutes(network, missing, formerRoutes);
  return { left: routes.length - changed.length + wanted.length };
};

export const endRoutes = async (network: NetworkRecord) => writeRoutes(network, [], await readRoutes(network));
