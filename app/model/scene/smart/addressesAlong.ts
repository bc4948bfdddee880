import { unlessRefused } from '#/core/accepted';
import { Constant } from '#/core/constants/Constant';
import type { Step } from '#/core/goOn';
import { getGateway, getMaxIpAddress, ipToLong, isRepeatIPAddress } from '#/core/helpers/ipv4';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import {
  changeRange,
  deletePolicy,
  rangeOf,
  readPolicies,
  type StoredPolicy,
  savePolicy,
  timeGroupOf,
} from '#/model/clients/appPolicies';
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

/** The rules for whole networks that move, each with the range that it gets; without one it ends. */
const movedBlocks = (policies: StoredPolicy[], moves: Move[]) =>
  policies.flatMap((policy): { policy: StoredPolicy; range?: string }[] => {
    const [from, to] = moves.find(([own]) => isForAll(policy, own)) ?? [];
    if (!from || (to && firstIn(from) === firstIn(to))) return [];
    return [{ policy, range: to && `${firstIn(to)}-${getMaxIpAddress(to.ipStart, to.netMask)}` }];
  });

/** The applications that are blocked for them. `policies`: as they were before; what a colleague has made of one since stays. */
export const blockedAlong = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  policies: StoredPolicy[],
  moves: Move[],
) => {
  const moved = movedBlocks(policies, moves);
  const present = moved.length ? await readPolicies(network, fromNimbo) : [];
  for (const { policy, range } of moved) {
    const now = present.find((one) => one.policy === policy.policy && rangeOf(one) === rangeOf(policy));
    if (now) await (range ? changeRange(network, fromNimbo, now, range) : deletePolicy(network, fromNimbo, now));
  }
};

const blockedBack = async (network: NetworkRecord, policies: StoredPolicy[], moves: Move[]) => {
  const moved = movedBlocks(policies, moves);
  const present = moved.length ? await readPolicies(network, true) : [];
  for (const { policy, range } of moved) {
    const now = present.find((one) => one.policy === policy.policy);
    const { comment, applist, tr_group } = policy;
    const former = { comment, applist, range: rangeOf(policy), times: timeGroupOf(tr_group) };
    if (range && now && rangeOf(now) === range) await changeRange(network, true, now, former.range);
    if (!range && !now) await savePolicy(network, true, former);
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

const sayLeftBehind = (error: unknown): never => {
  throw new Error(sentences(I18n.t('createNet.leftBehind'), reasonOf(error)));
};

/** The same for all networks of which a change gives other addresses to. */
export const addressSteps = (network: NetworkRecord, change: LimitChange): Step[] => {
  const moves = movesOf(change);
  /** As it was at the first try: what has moved already doesn't move again. */
  let former: { policies: StoredPolicy[]; routes: PolicyRouteEntry[] } | undefined;
  let isSilent = false;
  /** A gateway that doesn't answer keeps nobody from the rest. What is known to stay behind is said once. */
  const atGateway = async (work: () => Promise<unknown>) => {
    if (isSilent) return;
    await work().catch((error) => {
      isSilent = true;
      sayLeftBehind(error);
    });
  };
  const read = async () => {
    const policies = await readBlocked(network, true).catch((error): StoredPolicy[] => {
      console.log('blocked applications stay at their addresses:', reasonOf(error));
      return [];
    });
    return { policies, routes: await readRoutesIfAny(network) };
  };
  const run = async () => {
    former ??= await read();
    const { policies, routes } = former;
    await changeRoutes(network, routes, routesAfter(routes, moves)).catch(sayLeftBehind);
    await atGateway(() => blockedAlong(network, true, policies, moves));
  };
  const takeBack = async () => {
    const { policies = [], routes = [] } = former ?? {};
    await changeRoutes(network, routesAfter(routes, moves), routes);
    await atGateway(() => blockedBack(network, policies, moves));
  };
  return moves.length ? [{ run, isBegun: async () => !!former, undo: { run: takeBack } }] : [];
};
