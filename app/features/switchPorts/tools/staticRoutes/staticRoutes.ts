import { ensureSuccess } from '#/core/changes/ensureSuccess';
import {
  cacuNetMaskNum,
  checkIsNetAddress,
  ipToLong,
  isHostAddress,
  isMask,
  isRepeatIPAddress,
  isValidIpAddress,
  longToIp,
} from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { keyOfDevice } from '#/model/readKeys';
import { askSwitch } from '#/model/switch/askSwitch';
import { changeAtSwitch } from '#/model/switch/atSwitch';
import { demandList } from '#/services/cloud/cloudCall';
import {
  addL3StaticRouteNimbo,
  deleteL3StaticRouteNimbo,
  getL3StaticRouteInfoNimbo,
  type StaticRoute,
  updateL3StaticRouteNimbo,
} from '#/services/switch/cloud/layer3';
import type { RouteAbility } from '#/services/switch/SwitchPort';
import type { L3InterfaceEntry, SwitchRoute } from '#/services/switch/webApi/switchCommand';
import { deleteL3StaticRoute, getL3StaticRouteInfo, updateL3StaticRoute } from '#/services/switch/webApi/switchReads';
import { addressesOf, type Layer3Switch, listIn, overlapping } from '../layer3/interfaces';

export const staticRoutesKey = keyOfDevice('staticRoutes');

export type StaticRouteEntry = SwitchRoute & { interfaceName?: string };

/** The interface of a null route, whose packets are dropped. */
export const NOWHERE = 'null0';

export const isNull = (route: Pick<StaticRouteEntry, 'interface'>) => route.interface === NOWHERE;

const fromCloud = ({ id, network, networkmask, nextIntf, nextHop, effective }: StaticRoute): StaticRouteEntry => ({
  id,
  target: network,
  netmask: networkmask,
  interface: nextIntf,
  gateway: nextHop,
  effective,
});

const toCloud = ({ target, netmask, interface: nextIntf = '', gateway }: StaticRouteEntry): StaticRoute => ({
  network: target,
  networkmask: netmask,
  nextIntf,
  nextHop: gateway,
});

const toSwitch = ({ interfaceName: _, ...entry }: StaticRouteEntry) => entry;

export const readRoutes = async (device: Layer3Switch): Promise<{ l3StaticRouteList: StaticRouteEntry[] }> => {
  if (!device.fromNimbo)
    return { l3StaticRouteList: listIn(await ensureSuccess(askSwitch(device, getL3StaticRouteInfo))) };
  const { routeList } = await atCloud(device.network, () => getL3StaticRouteInfoNimbo(device.item.serialNumber));
  return { l3StaticRouteList: demandList(routeList).map(fromCloud) };
};

export const isSameRoute = (route: StaticRouteEntry, otherRoute: StaticRouteEntry) =>
  route.target === otherRoute.target &&
  route.netmask === otherRoute.netmask &&
  isNull(route) === isNull(otherRoute) &&
  (isNull(route) || route.gateway === otherRoute.gateway);

/** Reads the routes. Returns a function that says whether a route is among them. */
const readWhetherStored = async (device: Layer3Switch) => {
  const { l3StaticRouteList: currentRoutes } = await readRoutes(device);
  return (route: StaticRouteEntry) => currentRoutes.some((currentRoute) => isSameRoute(currentRoute, route));
};

export const removeRoutes = (device: Layer3Switch, routes: StaticRouteEntry[]): Promise<void> => {
  const ids = routes.flatMap(({ id }) => id ?? []);
  return changeAtSwitch(
    device,
    () => deleteL3StaticRouteNimbo(device.item.serialNumber, ids),
    (ip, login) => deleteL3StaticRoute(ip, login, { list: routes.map(toSwitch) }),
    async () => !routes.some(await readWhetherStored(device)),
  );
};

/** Adds a route to the switch, or puts it in the place of `oldRoute`. Throws if that fails. */
export const saveRoute = (
  device: Layer3Switch,
  newRoute: StaticRouteEntry,
  oldRoute?: StaticRouteEntry,
): Promise<void> => {
  const { serialNumber: sn } = device.item;
  /** Returns whether the switch has the new route, and no longer the old one. */
  const isSaved = async () => {
    const isStored = await readWhetherStored(device);
    const isReplaced = !oldRoute || isSameRoute(oldRoute, newRoute) || !isStored(oldRoute);
    return isStored(newRoute) && isReplaced;
  };
  return changeAtSwitch(
    device,
    () =>
      oldRoute
        ? updateL3StaticRouteNimbo(sn, oldRoute.id ?? '', toCloud(newRoute))
        : addL3StaticRouteNimbo(sn, toCloud(newRoute)),
    (ip, login) => updateL3StaticRoute(ip, login, toSwitch(newRoute), oldRoute ? toSwitch(oldRoute) : {}),
    isSaved,
  );
};

/** `intf`: `NOWHERE` for a null route. */
export type RouteForm = { target: string; netmask: string; gateway: string; intf: string };

/** Turns the form into a route for the switch. What the form lacks is taken from `oldRoute`. */
export const routeOf = ({ intf, gateway, ...form }: RouteForm, oldRoute?: StaticRouteEntry): StaticRouteEntry => {
  const isNowhere = intf === NOWHERE;
  const keepsGateway = !!oldRoute && !isNull(oldRoute) && !isNowhere && oldRoute.gateway === gateway;
  return {
    ...oldRoute,
    ...form,
    gateway: isNowhere ? '' : gateway,
    interface: keepsGateway ? oldRoute.interface : intf,
  };
};

/**
 * Saves the form's route: adds it, or changes the one that the form was `opened` with. Reads the present routes first,
 * because another user may have changed them. Does nothing if the route is stored already. Throws if the opened route
 * has gone, or the new one isn't valid. `unansweredForm`: what an earlier save has sent without an answer. If its route
 * is stored, that one is changed.
 */
export const storeRoute = async (
  device: Layer3Switch & { routeAbility?: RouteAbility },
  form: RouteForm,
  opened?: StaticRouteEntry,
  unansweredForm?: RouteForm,
): Promise<void> => {
  const { l3StaticRouteList: currentRoutes } = await readRoutes(device);
  const findCurrent = (route?: StaticRouteEntry) =>
    route && currentRoutes.find((currentRoute) => isSameRoute(currentRoute, route));

  const currentOpened = findCurrent(opened);
  // An earlier save has arrived, though its answer got lost.
  if (!currentOpened && findCurrent(routeOf(form))) return;
  const oldRoute = currentOpened ?? findCurrent(unansweredForm && routeOf(unansweredForm));
  if (opened && !oldRoute) throw new Error(I18n.t('switch.l3Gone'));
  const total = device.routeAbility?.ipv4RouteNum ?? Number.POSITIVE_INFINITY;
  if (!oldRoute && currentRoutes.length >= total)
    throw new Error(I18n.t('switch.l3StaticRouteNumberLimitTips', { total }));

  const newRoute = routeOf(form, oldRoute);
  const otherRoutes = currentRoutes.filter((route) => route !== oldRoute);
  const [fault] = Object.values(routeFaults(newRoute, otherRoutes));
  if (fault) throw new Error(fault);
  await saveRoute(device, newRoute, oldRoute);
};

/** Whether it is the default route, which also leads to the cloud. */
export const isDefault = ({ target, netmask }: StaticRouteEntry) => target === '0.0.0.0' && netmask === '0.0.0.0';

const ASSUMED_MASK = '255.255.255.0';

/** Whether the route cuts off the subnet around `ip`, at which the switch is managed. */
export const cutsOff = ({ target, netmask }: StaticRouteEntry, ip = '') =>
  cacuNetMaskNum(netmask) >= cacuNetMaskNum(ASSUMED_MASK) && isRepeatIPAddress(target, netmask, ip, ASSUMED_MASK);

const HOST_MASK = '255.255.255.255';

/**
 * Returns the routes whose next hop the interface reaches before a change but not after it. No `after`: it is deleted.
 */
export const lostRoutes = (
  routes: StaticRouteEntry[],
  before: L3InterfaceEntry,
  after?: L3InterfaceEntry,
): StaticRouteEntry[] => {
  const reaches = (entry: L3InterfaceEntry | undefined, gateway: string) =>
    !!entry && !!overlapping({ ipaddr: gateway, netmask: HOST_MASK }, addressesOf(entry));
  return routes.filter((route) => !isNull(route) && reaches(before, route.gateway) && !reaches(after, route.gateway));
};

export type RouteFaults = Partial<Record<'target' | 'netmask' | 'gateway', string>>;

/** Returns what is wrong with a route, by the field of the form, or {} if it can be saved beside the others. */
export const routeFaults = (entry: StaticRouteEntry, otherRoutes: StaticRouteEntry[]): RouteFaults => {
  const t = I18n.t;
  const { target, netmask, gateway } = entry;
  if (!isValidIpAddress(target)) return { target: t('components.needsIp') };
  if (!isMask(netmask)) return { netmask: t('components.needsMask') };
  if (!checkIsNetAddress(target, netmask)) {
    const ip = longToIp((ipToLong(target) & ipToLong(netmask)) >>> 0);
    return { target: t('switch.l3NotNetwork', { ip }) };
  }
  // Loopback addresses stay within the switch.
  if (target.startsWith('127.')) return { target: t('components.reservedAddress') };
  if (!isNull(entry) && !isHostAddress(gateway))
    return { gateway: t(isValidIpAddress(gateway) ? 'components.reservedAddress' : 'components.needsIp') };
  return otherRoutes.some((route) => isSameRoute(route, entry)) ? { target: t('switch.l3RouteExists') } : {};
};

export const MAX_DELETED_ROUTES = 10;

/**
 * Returns the routes that are chosen after the user has pressed one. Routes to the same destination are chosen
 * together. Returns undefined if too many are chosen already.
 */
export const toggleRoute = (
  chosenRoutes: StaticRouteEntry[],
  pressedRoute: StaticRouteEntry,
  allRoutes: StaticRouteEntry[],
): StaticRouteEntry[] | undefined => {
  const hasSameDestination = ({ target, netmask }: StaticRouteEntry) =>
    target === pressedRoute.target && netmask === pressedRoute.netmask;
  const otherRoutes = chosenRoutes.filter((route) => !hasSameDestination(route));
  if (chosenRoutes.includes(pressedRoute)) return otherRoutes;
  if (chosenRoutes.length >= MAX_DELETED_ROUTES) return undefined;
  return [...otherRoutes, ...allRoutes.filter(hasSameDestination)];
};
