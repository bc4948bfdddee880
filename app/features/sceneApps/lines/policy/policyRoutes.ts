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
export const isLineGone = (lines: WanLine[], name: string): boolean =>
  lines.length > 0 && !lines.some(({ alias }) => alias === name);

/**
 * A range of addresses with its Internet line. `wanAlias`: the line's short name, or empty if the range may use any
 * line.
 */
export type Segment = Range & { wanAlias: string };

/** `missingLines`: lines that no longer exist, but are still assigned to a range. */
export type PolicyPlan = { segments: Segment[]; lines: WanLine[]; missingLines: string[] };

export const readRoutes = async (network: NetworkRecord): Promise<PolicyRouteEntry[]> =>
  demandList((await atCloud(network, getSmartScenePolicyRouter)).list);

/** Whether a route is for this range. A part of it, such as one computer, is a range of its own. */
const isRouteFor = (route: Range, { lanIp, lanMask }: Range) =>
  route.lanIp === lanIp || (route.lanMask === lanMask && isRepeatIPAddress(route.lanIp, route.lanMask, lanIp, lanMask));

/** Returns the network's ranges, and former ones that still have a line of their own. */
const segmentsOf = (ranges: Range[], routes: PolicyRouteEntry[]): Segment[] => {
  const allRanges: Range[] = [];
  for (const { lanIp, lanMask, lanDesc } of [...ranges, ...routes]) {
    const range = { lanIp, lanMask, lanDesc };
    if (!allRanges.some((otherRange) => isRouteFor(range, otherRange))) allRanges.push(range);
  }
  return allRanges.map((range) => ({
    ...range,
    wanAlias: routes.findLast((route) => isRouteFor(route, range))?.wanAlias ?? '',
  }));
};

/**
 * Reads the network's ranges of addresses, each with the Internet line that it has to use, and the lines to choose
 * from.
 */
export const readPolicyPlan = async (network: NetworkRecord): Promise<PolicyPlan> => {
  const everyInterface = true;
  const [vlans, { lines }, routes] = await Promise.all([
    readVlanPools(network, everyInterface),
    readLines(network),
    readRoutes(network),
  ]);
  const ranges = vlans.flatMap((vlan) => {
    // The gateway's own address in the VLAN, or else that of a switch.
    const [lanIp, lanMask] = vlan.gwSviIpAddr ? [vlan.gwSviIpAddr, vlan.gwSviMask] : [vlan.swSviIpAddr, vlan.swSviMask];
    return lanIp && lanMask ? [{ lanIp, lanMask, lanDesc: vlan.desc ?? `VLAN ${vlan.vlanId}` }] : [];
  });
  return {
    segments: segmentsOf(ranges, routes),
    // A line without an address has no Internet now.
    lines: lines.filter(({ alias, ip }) => alias && ip),
    missingLines: routes.map(({ wanAlias }) => wanAlias).filter((name) => isLineGone(lines, name)),
  };
};

/** A new line for a range. Without `line`, the range may use any. */
export type RouteChange = { segment: Segment; line?: WanLine };

const hasRoute = (routes: PolicyRouteEntry[], { lanIp, wanIp }: PolicyRouteEntry) =>
  routes.some((route) => route.lanIp === lanIp && route.wanIp === wanIp);

/** Changes the Internet lines of these ranges. Returns how many ranges have a line of their own then. */
export const changeRoutes = async (network: NetworkRecord, changes: RouteChange[]): Promise<{ routeCount: number }> => {
  const sn = demandGateway(network);
  const currentRoutes = await readRoutes(network);
  const oldRoutes = currentRoutes.filter((route) => changes.some(({ segment }) => isRouteFor(route, segment)));
  const newRoutes = changes.flatMap(({ segment: { lanIp, lanMask, lanDesc }, line }) =>
    line ? [{ sn, wanAlias: line.alias, wanIp: line.ip, lanIp, lanMask, lanDesc }] : [],
  );
  const addedRoutes = newRoutes.filter((route) => !hasRoute(oldRoutes, route));
  const removedRoutes = oldRoutes.filter((route) => !hasRoute(newRoutes, route));
  await writeRoutes(network, addedRoutes, removedRoutes);
  return { routeCount: currentRoutes.length - oldRoutes.length + newRoutes.length };
};

export const endRoutes = async (network: NetworkRecord) => writeRoutes(network, [], await readRoutes(network));
