import type { Step } from '#/core/changes/runSteps';
import { getGateway } from '#/core/helpers/ipv4';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PolicyRouteEntry } from '#/services/cloud/smartSceneFlow';
import type { Move } from '../needs/limitsAfter';
import { firstAddressOf, isInSubnet, movedAddress } from '../needs/subnets';
import { readIfPlanned } from './asking';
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

/** Adds the new routes and deletes the old ones, unless an earlier attempt has done so. */
const replaceRoutes = async (
  network: NetworkRecord,
  oldRoutes: PolicyRouteEntry[],
  newRoutes: PolicyRouteEntry[],
): Promise<void> => {
  const currentRoutes = await readRoutesIfAny(network);
  const isSet = (route: PolicyRouteEntry) =>
    currentRoutes.some((current) => hasRoute([current], route) && current.lanMask === route.lanMask);
  await writeRoutes(
    network,
    newRoutes.filter((route) => !isSet(route)),
    oldRoutes.filter((route) => hasRoute(currentRoutes, route) && !hasRoute(newRoutes, route)),
  );
};

/** Returns the step that moves routes along with networks that get other addresses. */
export const moveRoutesStep = (network: NetworkRecord, moves: Move[]): Step => {
  /** The routes of these networks before the first attempt. */
  let oldRoutes: PolicyRouteEntry[] | undefined;
  return {
    run: async () => {
      oldRoutes ??= (await readRoutesIfAny(network)).filter((route) => routeAfter(route, moves) !== route);
      await replaceRoutes(network, oldRoutes, routesAfter(oldRoutes, moves));
    },
    isBegun: async () => !!oldRoutes,
    undo: { run: async () => oldRoutes && replaceRoutes(network, routesAfter(oldRoutes, moves), oldRoutes) },
  };
};

/** Moves routes along with networks that get other addresses. */
export const moveRoutes = (network: NetworkRecord, moves: Move[]) => moveRoutesStep(network, moves).run();
