import { askTwice, Unanswered } from '#/core/changes/ensureSuccess';
import type { Step } from '#/core/changes/runSteps';
import { addLeftText, type ReportedStep } from '#/core/changes/runStepsAndReport';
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
import { limitSteps } from './limitSteps';
import { hasRoute, readRoutes, writeRoutes } from './writeRoutes';

// Routes and blocked applications are set by address. This moves them along when a network gets other addresses; `limits.ts`
// does so with speed limits.

const firstIn = ({ ipStart, netMask }: NetworkAddresses) => getGateway(ipStart, netMask);
const isIn = (ip: string, subnet: NetworkAddresses) => getGateway(ip, subnet.netMask) === firstIn(subnet);

const isSame = (route: PolicyRouteEntry, otherRoute: PolicyRouteEntry) =>
  hasRoute([route], otherRoute) && route.lanMask === otherRoute.lanMask;

/** Returns the address at the same position in another network. */
const placeIn = (ip: string, from: NetworkAddresses, to: NetworkAddresses) => {
  const moved = ipToLong(ip) - ipToLong(firstIn(from)) + ipToLong(firstIn(to));
  return longToIp(Math.min(moved, ipToLong(getMaxIpAddress(to.ipStart, to.netMask))));
};

/** Returns the route of a network, or of a part of it, after a move, or undefined if the network has no addresses any more. */
const routeAfter = (route: PolicyRouteEntry, moves: Move[]): PolicyRouteEntry | undefined => {
  const { lanIp, lanMask } = route;
  const [from, to] = moves.find(([subnet]) => isIn(lanIp, subnet)) ?? [];
  if (!from) return route;
  if (to && getGateway(lanIp, lanMask) !== firstIn(from)) return { ...route, lanIp: placeIn(lanIp, from, to) };
  return to && { ...route, lanIp: to.address || firstIn(to), lanMask: to.netMask };
};

const readRoutesIfAny = async (network: NetworkRecord) =>
  (await readIfPlanned(network, () => readRoutes(network))) ?? [];

/** Runs a write and notes in `changedHere` what it changes, so that only this is undone. Removes the note if the write surely failed. */
const rememberChanged = async <T>(changedHere: Set<T>, changed: T[], write: () => Promise<unknown>) => {
  for (const item of changed) changedHere.add(item);
  await write().catch((error) => {
    if (!(error instanceof Unanswered)) for (const item of changed) changedHere.delete(item);
    throw error;
  });
};

type RouteMove = {
  /** Collects the deleted routes. */
  ended?: Set<PolicyRouteEntry>;
  /** Other known routes, which don't move. */
  staying?: PolicyRouteEntry[];
};

/**
 * Moves all routes at once, because networks may swap their addresses. `knownRoutes`: the routes before the move. If another
 * user has deleted one of them since, it stays deleted. Routes that another user has added move, too, unless they fit
 * the new addresses already.
 */
const moveRoutes = async (
  network: NetworkRecord,
  knownRoutes: PolicyRouteEntry[],
  moves: Move[],
  { ended = new Set(), staying = [] }: RouteMove = {},
) => {
  const currentRoutes = await readRoutesIfAny(network);
  const exists = (route?: PolicyRouteEntry) => !!route && hasRoute(currentRoutes, route);
  const isAtDestination = ({ lanIp }: PolicyRouteEntry) => moves.some(([, to]) => to && isIn(lanIp, to));

  const knownAfter = knownRoutes.flatMap((route) => routeAfter(route, moves) ?? []);
  const addedByOthers = currentRoutes.filter((route) => !hasRoute([...knownRoutes, ...knownAfter, ...staying], route));
  const movingRoutes = [
    ...knownRoutes.filter((route) => exists(route) || exists(routeAfter(route, moves))),
    ...addedByOthers.filter((route) => !isAtDestination(route)),
  ];
  const movedRoutes: PolicyRouteEntry[] = [];
  for (const route of movingRoutes) {
    const moved = routeAfter(route, moves);
    if (moved && !hasRoute(movedRoutes, moved)) movedRoutes.push(moved);
  }

  // Where another user has already set a route for the new address, his stays.
  const takenAddresses = addedByOthers.filter(isAtDestination).map(({ lanIp }) => lanIp);
  const missingRoutes = movedRoutes.filter(
    (route) => !takenAddresses.includes(route.lanIp) && !currentRoutes.some((current) => isSame(route, current)),
  );
  await writeRoutes(network, missingRoutes, []);

  const outdatedRoutes = movingRoutes.filter((route) => exists(route) && !hasRoute(movedRoutes, route));
  const endingRoutes = outdatedRoutes.filter((route) => !routeAfter(route, moves));
  await rememberChanged(ended, endingRoutes, () => writeRoutes(network, [], outdatedRoutes));
};

export const routesAlong = async (network: NetworkRecord, moves: Move[]) =>
  moveRoutes(network, await readRoutesIfAny(network), moves);

const routesBack = async (
  network: NetworkRecord,
  knownRoutes: PolicyRouteEntry[],
  moves: Move[],
  ended: Set<PolicyRouteEntry>,
) => {
  const back = moves.flatMap(([from, to]): Move[] => (to ? [[to, from]] : []));
  const moved = knownRoutes.flatMap((route) => routeAfter(route, moves) ?? []);
  // Routes that were to end don't move: another network may have got their addresses.
  await moveRoutes(network, moved, back, { staying: knownRoutes.filter((route) => !routeAfter(route, moves)) });
  const currentRoutes = await readRoutesIfAny(network);
  // Another user may have set another route since.
  const missing = [...ended].filter(({ lanIp }) => !currentRoutes.some((route) => route.lanIp === lanIp));
  await writeRoutes(network, missing, []);
};

/** Returns a range of blocked addresses after its network has moved. A range for a few clients keeps its position. */
const rangeAfter = (range: string, from: NetworkAddresses, to: NetworkAddresses): string => {
  if (firstIn(from) === firstIn(to) && from.netMask === to.netMask) return range;
  const [first = '', last = ''] = range.split('-');
  const isForAll = ipToLong(first) <= ipToLong(from.ipStart) && ipToLong(last) >= ipToLong(from.ipEnd);
  if (isForAll) return `${firstIn(to)}-${getMaxIpAddress(to.ipStart, to.netMask)}`;
  return `${placeIn(first, from, to)}-${placeIn(last, from, to)}`;
};

/** Returns the rules that block applications in networks that move, with their new ranges. Without a `range`, the rule ends. */
const movedBlocks = (policies: StoredPolicy[], moves: Move[]) =>
  policies.flatMap((policy): { policy: StoredPolicy; range?: string }[] => {
    const { ip_slots = [] } = policy;
    const [slot = ''] = ip_slots;
    const isOf = ([subnet]: Move) => ip_slots.length === 1 && slot.split('-').every((ip) => isIn(ip, subnet));
    const [from, to] = moves.find(isOf) ?? [];
    const range = from && to && rangeAfter(slot, from, to);
    return from && range !== slot ? [{ policy, range }] : [];
  });

/**
 * Moves blocked applications along with their networks. `policies`: the rules before the move. Those that another user has
 * changed since stay as they are.
 */
export const blockedAlong = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  policies: StoredPolicy[],
  moves: Move[],
  changed = new Set<StoredPolicy>(),
) => {
  const moved = movedBlocks(policies, moves);
  const currentPolicies = moved.length ? await readPolicies(network, fromNimbo) : [];
  for (const { policy, range } of moved) {
    const currentPolicy = currentPolicies.find(
      (otherPolicy) => otherPolicy.policy === policy.policy && rangeOf(otherPolicy) === rangeOf(policy),
    );
    if (!currentPolicy) continue;
    const write = () =>
      range ? changeRange(network, fromNimbo, currentPolicy, range) : deletePolicy(network, fromNimbo, currentPolicy);
    await rememberChanged(changed, [policy], write);
  }
};

const blockedBack = async (network: NetworkRecord, changed: Set<StoredPolicy>, moves: Move[]) => {
  const moved = movedBlocks([...changed], moves);
  const currentPolicies = moved.length ? await readPolicies(network, true) : [];
  for (const { policy, range } of moved) {
    const currentPolicy = currentPolicies.find((otherPolicy) => otherPolicy.policy === policy.policy);
    const { comment, applist, tr_group } = policy;
    const former = { comment, applist, range: rangeOf(policy), times: timeGroupOf(tr_group) };
    if (range && currentPolicy && rangeOf(currentPolicy) === range)
      await changeRange(network, true, currentPolicy, former.range);
    if (!range && !currentPolicy) await savePolicy(network, true, former);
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

/** Whether the user has been told that the gateway refuses. It lasts as long as a form. */
export type Silence = { isSaid?: boolean };

/** Returns the steps that move routes and blocked applications along with networks that get other addresses. */
export const addressSteps = (network: NetworkRecord, change: LimitChange, silence: Silence = {}): Step[] => {
  const moves = movesOf(change);
  if (!moves.length) return [];
  const orSay = (error: unknown) => {
    throw new Error(sentences(I18n.t('createNet.leftBehind'), reasonOf(error)));
  };
  /** As they were at the first attempt, so that nothing moves twice. */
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
  /** Throws only the first time, so that the form can be finished all the same. */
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

/** Returns the steps that adapt everything set by address to a change: limits, routes and blocked applications. */
export const alongSteps = async (
  network: NetworkRecord,
  change: LimitChange,
  silence?: Silence,
): Promise<ReportedStep[]> => [
  ...(await limitSteps(network, change)),
  ...addLeftText('', addressSteps(network, change, silence)),
];
