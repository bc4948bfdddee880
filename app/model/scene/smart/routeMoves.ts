import type { Step } from '#/core/changes/runSteps';
import { getGateway } from '#/core/helpers/ipv4';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PolicyRouteEntry } from '#/services/cloud/smartSceneFlow';
import type { Move } from '../needs/limitsAfter';
import { firstAddressOf, isInSubnet, movedAddress } from '../needs/subnets';
import { readIfPlanned, writeAndNote } from './asking';
import { hasRoute, readRoutes, writeRoutes } from './writeRoutes';

// Routes say by which Internet line the clients of a network go online. They are set by address, so they have to follow
// a network that gets other addresses.

/**
 * Returns the route of a network, or of a part of it, after a move, or undefined if the network has no addresses any
 * more.
 */
const routeAfter = (route: PolicyRouteEntry, moves: Move[]): PolicyRouteEntry | undefined => {
  const { lanIp, lanMask } = route;
  const move = moves.find(([subnet]) => isInSubnet(lanIp, subnet));
  if (!move) return route;
  const [oldSubnet, newSubnet] = move;
  if (!newSubnet) return undefined;
  const isForPart = getGateway(lanIp, lanMask) !== firstAddressOf(oldSubnet);
  if (isForPart) return { ...route, lanIp: movedAddress(lanIp, oldSubnet, newSubnet) };
  return { ...route, lanIp: newSubnet.address || firstAddressOf(newSubnet), lanMask: newSubnet.netMask };
};

const routesAfter = (routes: PolicyRouteEntry[], moves: Move[]) =>
  routes.flatMap((route) => routeAfter(route, moves) ?? []);

const readRoutesIfAny = async (network: NetworkRecord) =>
  (await readIfPlanned(network, () => readRoutes(network))) ?? [];

type KnownRoutes = {
  /** The routes before the move. If another user has deleted one of them since, it stays deleted. */
  oldRoutes: PolicyRouteEntry[];
  /** Other known routes, which don't move. */
  stayingRoutes?: PolicyRouteEntry[];
};

/**
 * Returns which routes to add (`missingRoutes`) and which to delete (`outdatedRoutes`) when networks get other
 * addresses or are deleted (`moves`). A route says which Internet line a network's addresses use, so it gets the new
 * addresses, or is deleted with the network. That holds for a route that another user has added since, too, unless it
 * is for the new addresses already.
 */
const routeChangesFor = (
  currentRoutes: PolicyRouteEntry[],
  moves: Move[],
  { oldRoutes, stayingRoutes = [] }: KnownRoutes,
) => {
  const exists = (route?: PolicyRouteEntry) => !!route && hasRoute(currentRoutes, route);
  const isAtDestination = ({ lanIp }: PolicyRouteEntry) =>
    moves.some(([, newSubnet]) => newSubnet && isInSubnet(lanIp, newSubnet));
  const knownRoutes = [...oldRoutes, ...routesAfter(oldRoutes, moves), ...stayingRoutes];
  const addedByOthers = currentRoutes.filter((route) => !hasRoute(knownRoutes, route));
  const movingRoutes = [
    // If neither the old nor the moved route is there, another user has deleted it.
    ...oldRoutes.filter((route) => exists(route) || exists(routeAfter(route, moves))),
    ...addedByOthers.filter((route) => !isAtDestination(route)),
  ];

  const movedRoutes: PolicyRouteEntry[] = [];
  for (const route of routesAfter(movingRoutes, moves)) if (!hasRoute(movedRoutes, route)) movedRoutes.push(route);
  // Where another user has already set a route for the new address, his stays.
  const takenAddresses = addedByOthers.filter(isAtDestination).map(({ lanIp }) => lanIp);
  const isSet = (route: PolicyRouteEntry) =>
    currentRoutes.some((current) => hasRoute([current], route) && current.lanMask === route.lanMask);
  return {
    missingRoutes: movedRoutes.filter((route) => !takenAddresses.includes(route.lanIp) && !isSet(route)),
    outdatedRoutes: movingRoutes.filter((route) => exists(route) && !hasRoute(movedRoutes, route)),
  };
};

/**
 * Moves all routes at once, because networks may swap their addresses. Notes in `endedRoutes` those whose network is
 * deleted.
 */
const moveKnownRoutes = async (
  network: NetworkRecord,
  moves: Move[],
  knownRoutes: KnownRoutes,
  endedRoutes = new Set<PolicyRouteEntry>(),
) => {
  const { missingRoutes, outdatedRoutes } = routeChangesFor(await readRoutesIfAny(network), moves, knownRoutes);
  await writeRoutes(network, missingRoutes, []);
  const endingRoutes = outdatedRoutes.filter((route) => !routeAfter(route, moves));
  await writeAndNote(endedRoutes, endingRoutes, () => writeRoutes(network, [], outdatedRoutes));
};

/** Moves routes along with networks that get other addresses. */
export const moveRoutes = async (network: NetworkRecord, moves: Move[]) =>
  moveKnownRoutes(network, moves, { oldRoutes: await readRoutesIfAny(network) });

/**
 * Undoes `moveRoutes`: gives the routes the former addresses of their networks again, and restores those that were
 * deleted with their network (`endedRoutes`), unless another user has set a route for the same addresses since.
 * `oldRoutes`: all routes before the move.
 */
const moveRoutesBack = async (
  network: NetworkRecord,
  moves: Move[],
  oldRoutes: PolicyRouteEntry[],
  endedRoutes: Set<PolicyRouteEntry>,
) => {
  const movesBack = moves.flatMap(([oldSubnet, newSubnet]): Move[] => (newSubnet ? [[newSubnet, oldSubnet]] : []));
  // Routes of deleted networks may still be there. They don't move back with the network that got their addresses.
  const stayingRoutes = oldRoutes.filter((route) => !routeAfter(route, moves));
  await moveKnownRoutes(network, movesBack, { oldRoutes: routesAfter(oldRoutes, moves), stayingRoutes });
  const currentRoutes = await readRoutesIfAny(network);
  const isReplaced = ({ lanIp }: PolicyRouteEntry) => currentRoutes.some((route) => route.lanIp === lanIp);
  await writeRoutes(
    network,
    [...endedRoutes].filter((route) => !isReplaced(route)),
    [],
  );
};

/** Returns the step that moves routes along with networks that get other addresses. */
export const moveRoutesStep = (network: NetworkRecord, moves: Move[]): Step => {
  /** As they were at the first attempt, so that nothing moves twice. */
  let oldRoutes: PolicyRouteEntry[] | undefined;
  const endedRoutes = new Set<PolicyRouteEntry>();
  return {
    run: async () => {
      oldRoutes ??= await readRoutesIfAny(network);
      await moveKnownRoutes(network, moves, { oldRoutes }, endedRoutes);
    },
    isBegun: async () => !!oldRoutes,
    undo: { run: async () => oldRoutes && moveRoutesBack(network, moves, oldRoutes, endedRoutes) },
  };
};
