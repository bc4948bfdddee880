import { unlessRefused } from '#/core/accepted';
import { Constant } from '#/core/constants/Constant';
import type { Step } from '#/core/goOn';
import { getGateway, getMaxIpAddress, ipToLong, isRepeatIPAddress } from '#/core/helpers/ipv4';
import { reasonOf } from '#/core/reasonOf';
import { changeRange, deletePolicy, readPolicies, restorePolicy, type StoredPolicy } from '#/model/clients/appPolicies';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PolicyRouteEntry } from '#/services/cloud/smartSceneFlow';
import { isRefusal } from '#/services/device/DeviceError';
import type { NetworkAddresses } from '../needs/limits';
import { type LimitChange, type Move, movesOf } from '../needs/limitsAfter';
import { hasRoute, readRoutes, writeRoutes } from './writeRoutes';

// What was set up by a network's addresses follows them to other ones, beside its speed limit.

/** Ways to the Internet after their networks have moved. All at once: networks may exchange their addresses. */
const routesAfter = (routes: PolicyRouteEntry[], moves: Move[]) =>
  routes.flatMap((route) => {
    const isOwn = ([{ ipStart, netMask }]: Move) =>
      route.lanMask === netMask && isRepeatIPAddress(route.lanIp, route.lanMask, ipStart, netMask);
    const move = moves.find(isOwn);
    if (!move) return route;
    const [, to] = move;
    return to ? { ...route, lanIp: to.address || getGateway(to.ipStart, to.netMask), lanMask: to.netMask } : [];
  });

const readRoutesIfAny = async (network: NetworkRecord) => (await unlessRefused(() => readRoutes(network))) ?? [];

/** What others have changed meanwhile stays. */
const changeRoutes = async (network: NetworkRecord, former: PolicyRouteEntry[], wanted: PolicyRouteEntry[]) => {
  const now = await readRoutesIfAny(network);
  const added = wanted.filter((one) => !hasRoute(former, one) && !hasRoute(now, one));
  const gone = former.filter((one) => !hasRoute(wanted, one) && hasRoute(now, one));
  await writeRoutes(network, added, gone);
};

export const routesAlong = async (network: NetworkRecord, moves: Move[]) => {
  const routes = await readRoutesIfAny(network);
  await changeRoutes(network, routes, routesAfter(routes, moves));
};

const firstIn = ({ ipStart, netMask }: NetworkAddresses) => getGateway(ipStart, netMask);

/** Whether it blocks for all in the network, and for nobody else. */
const isForAll = ({ ip_slots = [] }: StoredPolicy, own: NetworkAddresses) => {
  const [first = '', last = ''] = ip_slots.length === 1 ? (ip_slots[0]?.split('-') ?? []) : [];
  const isWithin = [first, last].every((ip) => getGateway(ip, own.netMask) === firstIn(own));
  return isWithin && ipToLong(first) <= ipToLong(own.ipStart) && ipToLong(last) >= ipToLong(own.ipEnd);
};

/** The applications that are blocked for them. */
export const blockedAlong = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  policies: StoredPolicy[],
  moves: Move[],
) => {
  for (const policy of policies) {
    const [from, to] = moves.find(([own]) => isForAll(policy, own)) ?? [];
    if (from && !to) await deletePolicy(network, fromNimbo, policy);
    if (!from || !to || firstIn(from) === firstIn(to)) continue;
    await changeRange(network, fromNimbo, policy, `${firstIn(to)}-${getMaxIpAddress(to.ipStart, to.netMask)}`);
  }
};

/** Blocked applications, where a gateway can block some. */
export const readBlocked = async (network: NetworkRecord, fromNimbo: boolean): Promise<StoredPolicy[]> => {
  if (!Constant.isVanloApp()) return [];
  return readPolicies(network, fromNimbo).catch((error) => {
    if (isRefusal(error)) return [];
    throw error;
  });
};

/** Who can't be asked keeps nobody from his other changes. */
const readBlockedNow = (network: NetworkRecord) =>
  readBlocked(network, true).catch((error): StoredPolicy[] => {
    console.log('blocked applications stay at their addresses:', reasonOf(error));
    return [];
  });

/** The same for all networks of which a change gives other addresses to. */
export const addressSteps = (network: NetworkRecord, change: LimitChange): Step[] => {
  const moves = movesOf(change);
  /** As it was at the first try: what has moved already doesn't move again. */
  let former: { policies: StoredPolicy[]; routes: PolicyRouteEntry[] } | undefined;
  const run = async () => {
    former ??= { policies: await readBlockedNow(network), routes: await readRoutesIfAny(network) };
    await blockedAlong(network, true, former.policies, moves);
    await changeRoutes(network, former.routes, routesAfter(former.routes, moves));
  };
  const takeBack = async () => {
    const { policies = [], routes = [] } = former ?? {};
    for (const policy of policies) {
      if (moves.some(([own]) => isForAll(policy, own))) await restorePolicy(network, true, policy);
    }
    await changeRoutes(network, routesAfter(routes, moves), routes);
  };
  return moves.length ? [{ run, isBegun: async () => !!former, undo: { run: takeBack } }] : [];
};
