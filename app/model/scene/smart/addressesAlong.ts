import { askTwice, Unanswered } from '#/core/changes/ensureSuccess';
import type { Step } from '#/core/changes/runSteps';
import { leaving, type Told } from '#/core/changes/runStepsAndReport';
import { Constant } from '#/core/constants/Constant';
import { getGateway, getMaxIpAddress, ipToLong, longToIp } from '#/core/helpers/ipv4';
import { judgeNewVersion } from '#/core/helpers/version';
import { isOf } from '#/core/productTypes';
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
import { gatewayOf } from '#/model/settings/deviceConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PolicyRouteEntry } from '#/services/cloud/smartSceneFlow';
import { isRefusal } from '#/services/device/DeviceError';
import type { NetworkAddresses } from '../needs/limitRules';
import { type LimitChange, type Move, movesOf } from '../needs/limitsAfter';
import { readIfPlanned } from './asking';
import { limitSteps } from './limits';
import { hasRoute, readRoutes, writeRoutes } from './writeRoutes';

// What was set up by a network's addresses follows them to other ones, beside its speed limit.

const firstIn = ({ ipStart, netMask }: NetworkAddresses) => getGateway(ipStart, netMask);
const isIn = (ip: string, own: NetworkAddresses) => getGateway(ip, own.netMask) === firstIn(own);

const isSame = (one: PolicyRouteEntry, other: PolicyRouteEntry) =>
  hasRoute([one], other) && one.lanMask === other.lanMask;

/** An address in a network, at the same place in another one. */
const placeIn = (ip: string, from: NetworkAddresses, to: NetworkAddresses) => {
  const moved = ipToLong(ip) - ipToLong(firstIn(from)) + ipToLong(firstIn(to));
  return longToIp(Math.min(moved, ipToLong(getMaxIpAddress(to.ipStart, to.netMask))));
};

/** The way to the Internet of a network that moves, or of a part of it; without a new place it ends. */
const routeAfter = (route: PolicyRouteEntry, moves: Move[]): PolicyRouteEntry | undefined => {
  const { lanIp, lanMask } = route;
  const [from, to] = moves.find(([own]) => isIn(lanIp, own)) ?? [];
  if (!from) return route;
  if (to && getGateway(lanIp, lanMask) !== firstIn(from)) return { ...route, lanIp: placeIn(lanIp, from, to) };
  return to && { ...route, lanIp: to.address || firstIn(to), lanMask: to.netMask };
};

const readRoutesIfAny = async (network: NetworkRecord) =>
  (await readIfPlanned(network, () => readRoutes(network))) ?? [];

/** Keeps in `own` what a write changes, unless it surely doesn't: only that is taken back. */
const rememberChanged = async <T>(own: Set<T>, changed: T[], write: () => Promise<unknown>) => {
  for (const one of changed) own.add(one);
  await write().catch((error) => {
    if (!(error instanceof Unanswered)) for (const one of changed) own.delete(one);
    throw error;
  });
};

type RouteMove = {
  /** Those that end. */
  ended?: Set<PolicyRouteEntry>;
  /** Those that don't move. */
  staying?: PolicyRouteEntry[];
};

/**
 * All at once: networks may exchange their addresses. `known`: the routes as they were before that. Those that a colleague has deleted
 * since stay so, and those that he has set move, too, unless they are in their place.
 */
const moveRoutes = async (
  network: NetworkRecord,
  known: PolicyRouteEntry[],
  moves: Move[],
  { ended = new Set(), staying = [] }: RouteMove = {},
) => {
  const now = await readRoutesIfAny(network);
  const moved = known.flatMap((route) => routeAfter(route, moves) ?? []);
  const hasCome = ({ lanIp }: PolicyRouteEntry) => moves.some(([, to]) => to && isIn(lanIp, to));
  const strange = now.filter((one) => !hasRoute([...known, ...moved, ...staying], one));
  const others = strange.filter((one) => !hasCome(one));
  const isTaken = ({ lanIp }: PolicyRouteEntry) => strange.some((one) => hasCome(one) && one.lanIp === lanIp);
  const isThere = (one?: PolicyRouteEntry) => !!one && hasRoute(now, one);
  const own = [...known.filter((one) => isThere(one) || isThere(routeAfter(one, moves))), ...others];
  const wanted = own.flatMap((route) => routeAfter(route, moves) ?? []);
  const added = wanted.filter(
    (one, at) => !now.some((other) => isSame(one, other)) && !hasRoute(wanted.slice(0, at), one) && !isTaken(one),
  );
  const gone = own.filter((one) => isThere(one) && !hasRoute(wanted, one));
  await writeRoutes(network, added, []);
  const ending = gone.filter((one) => !routeAfter(one, moves));
  await rememberChanged(ended, ending, () => writeRoutes(network, [], gone));
};

export const routesAlong = async (network: NetworkRecord, moves: Move[]) =>
  moveRoutes(network, await readRoutesIfAny(network), moves);

const routesBack = async (
  network: NetworkRecord,
  known: PolicyRouteEntry[],
  moves: Move[],
  ended: Set<PolicyRouteEntry>,
) => {
  const back = moves.flatMap(([from, to]): Move[] => (to ? [[to, from]] : []));
  const moved = known.flatMap((route) => routeAfter(route, moves) ?? []);
  // Where they were there may be another network by now, or have been one.
  await moveRoutes(network, moved, back, { staying: known.filter((route) => !routeAfter(route, moves)) });
  const now = await readRoutesIfAny(network);
  // A colleague may have set another one since.
  const missing = [...ended].filter(({ lanIp }) => !now.some((one) => one.lanIp === lanIp));
  await writeRoutes(network, missing, []);
};

/** A range of blocked addresses once its network has moved. One for a few of its clients keeps its place in it. */
const rangeAfter = (range: string, from: NetworkAddresses, to: NetworkAddresses): string => {
  if (firstIn(from) === firstIn(to) && from.netMask === to.netMask) return range;
  const [first = '', last = ''] = range.split('-');
  const isForAll = ipToLong(first) <= ipToLong(from.ipStart) && ipToLong(last) >= ipToLong(from.ipEnd);
  if (isForAll) return `${firstIn(to)}-${getMaxIpAddress(to.ipStart, to.netMask)}`;
  return `${placeIn(first, from, to)}-${placeIn(last, from, to)}`;
};

/** The rules for networks that move, each with the range that it gets; without one it ends. */
const movedBlocks = (policies: StoredPolicy[], moves: Move[]) =>
  policies.flatMap((policy): { policy: StoredPolicy; range?: string }[] => {
    const { ip_slots = [] } = policy;
    const [slot = ''] = ip_slots;
    const isOf = ([own]: Move) => ip_slots.length === 1 && slot.split('-').every((ip) => isIn(ip, own));
    const [from, to] = moves.find(isOf) ?? [];
    const range = from && to && rangeAfter(slot, from, to);
    return from && range !== slot ? [{ policy, range }] : [];
  });

/** The applications that are blocked for them. `policies`: as they were before; what a colleague has made of one since stays. */
export const blockedAlong = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  policies: StoredPolicy[],
  moves: Move[],
  changed = new Set<StoredPolicy>(),
) => {
  const moved = movedBlocks(policies, moves);
  const present = moved.length ? await readPolicies(network, fromNimbo) : [];
  for (const { policy, range } of moved) {
    const now = present.find((one) => one.policy === policy.policy && rangeOf(one) === rangeOf(policy));
    if (!now) continue;
    const write = () => (range ? changeRange(network, fromNimbo, now, range) : deletePolicy(network, fromNimbo, now));
    await rememberChanged(changed, [policy], write);
  }
};

const blockedBack = async (network: NetworkRecord, changed: Set<StoredPolicy>, moves: Move[]) => {
  const moved = movedBlocks([...changed], moves);
  const present = moved.length ? await readPolicies(network, true) : [];
  for (const { policy, range } of moved) {
    const now = present.find((one) => one.policy === policy.policy);
    const { comment, applist, tr_group } = policy;
    const former = { comment, applist, range: rangeOf(policy), times: timeGroupOf(tr_group) };
    if (range && now && rangeOf(now) === range) await changeRange(network, true, now, former.range);
    if (!range && !now) await savePolicy(network, true, former);
  }
};

/** The firmware generation from which every gateway can block applications. */
const APP_BLOCKING_GENERATION = 16;

const surelyBlocksApps = ({ gwLayerDevices = [] }: NetworkRecord) =>
  gwLayerDevices.some(
    ({ productType, softwareVersion }) =>
      isOf(productType, 'vanloGateway') && judgeNewVersion(softwareVersion, APP_BLOCKING_GENERATION),
  );

/** Returns the rules for blocked applications, or none if the gateway can't have any. */
export const readBlocked = async (network: NetworkRecord, fromNimbo: boolean): Promise<StoredPolicy[]> => {
  if (!Constant.isVanloApp() || !gatewayOf(network).sn) return [];
  return askTwice(() => readPolicies(network, fromNimbo)).catch((error) => {
    if (isRefusal(error) && !surelyBlocksApps(network)) return [];
    throw error;
  });
};

/** Whether a gateway that doesn't answer has been spoken of. It lasts as long as a form. */
export type Silence = { isSaid?: boolean };

/** Routes and blocked applications follow all networks that a change gives other addresses. */
export const addressSteps = (network: NetworkRecord, change: LimitChange, silence: Silence = {}): Step[] => {
  const moves = movesOf(change);
  if (!moves.length) return [];
  const orSay = (error: unknown) => {
    throw new Error(sentences(I18n.t('createNet.leftBehind'), reasonOf(error)));
  };
  /** As it was at the first try: what has moved already doesn't move again. */
  let routes: PolicyRouteEntry[] | undefined;
  let policies: StoredPolicy[] | undefined;
  const ended = new Set<PolicyRouteEntry>();
  const changed = new Set<StoredPolicy>();
  const moveOwnRoutes = async () => {
    routes ??= await readRoutesIfAny(network);
    await moveRoutes(network, routes, moves, { ended });
  };
  const moveBlocks = async () => {
    policies ??= await readBlocked(network, true);
    await blockedAlong(network, true, policies, moves, changed);
  };
  /** It keeps nobody from the end. */
  const reportOnce = (error: unknown) => {
    if (silence.isSaid) return console.log('blocked applications stay at their addresses:', reasonOf(error));
    silence.isSaid = true;
    return orSay(error);
  };
  return [
    {
      run: () => moveOwnRoutes().catch(orSay),
      isBegun: async () => !!routes,
      undo: { run: async () => routes && routesBack(network, routes, moves, ended) },
    },
    {
      run: () => moveBlocks().catch(reportOnce),
      isBegun: async () => changed.size > 0,
      undo: { run: () => blockedBack(network, changed, moves) },
    },
  ];
};

/** All that goes by the addresses of networks follows a change. */
export const alongSteps = async (network: NetworkRecord, change: LimitChange, silence?: Silence): Promise<Told[]> => [
  ...(await limitSteps(network, change)),
  ...leaving('', addressSteps(network, change, silence)),
];
