import { askSwitch } from '#/components/switch/askSwitch';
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
import { callInTenant } from '#/services/cloud/tenants';
import {
  addL3StaticRouteNimbo,
  deleteL3StaticRouteNimbo,
  getL3StaticRouteInfoNimbo,
  type StaticRoute,
  updateL3StaticRouteNimbo,
} from '#/services/switch/cloud/layer3';
import { deleteL3StaticRoute, getL3StaticRouteInfo, updateL3StaticRoute } from '#/services/switch/webApi/switchReads';
import { demand, type Layer3Switch, listIn } from '../layer3/interfaces';

/** As the switch itself writes it. */
export type StaticRouteEntry = {
  /** The cloud's. */
  id?: number | string;
  target: string;
  netmask: string;
  /** "null0": what goes there is thrown away. */
  interface?: string;
  interfaceName?: string;
  gateway: string;
  /** "1" while it can be reached; absent when that isn't known. */
  effective?: unknown;
};

export const NOWHERE = 'null0';

export const isNull = ({ interface: way }: Pick<StaticRouteEntry, 'interface'>) => way === NOWHERE;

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

export const readRoutes = async ({
  network,
  item,
  fromNimbo,
}: Layer3Switch): Promise<{ l3StaticRouteList: StaticRouteEntry[] }> => {
  if (fromNimbo) {
    const { routeList, ...reply } = await callInTenant(network, () => getL3StaticRouteInfoNimbo(item.serialNumber));
    return { l3StaticRouteList: demand({ ...reply, data: routeList }).map(fromCloud) };
  }
  return { l3StaticRouteList: listIn(await askSwitch({ network, item }, getL3StaticRouteInfo)) };
};

export const removeRoutes = async ({ network, item, fromNimbo }: Layer3Switch, routes: StaticRouteEntry[]) => {
  const ids = routes.flatMap(({ id }) => id ?? []);
  const gone = { list: routes.map(toSwitch) };
  const reply = fromNimbo
    ? await callInTenant(network, () => deleteL3StaticRouteNimbo(item.serialNumber, ids))
    : await askSwitch({ network, item }, (ip, login) => deleteL3StaticRoute(ip, login, gone));
  demand(reply, true);
};

/** `known`: the route that it takes the place of. */
export const saveRoute = async (
  { network, item, fromNimbo }: Layer3Switch,
  entry: StaticRouteEntry,
  known?: StaticRouteEntry,
) => {
  const { serialNumber } = item;
  const inCloud = () =>
    known
      ? updateL3StaticRouteNimbo(serialNumber, known.id ?? '', toCloud(entry))
      : addL3StaticRouteNimbo(serialNumber, toCloud(entry));
  const reply = fromNimbo
    ? await callInTenant<object>(network, inCloud)
    : await askSwitch({ network, item }, (ip, login) =>
        updateL3StaticRoute(ip, login, toSwitch(entry), known ? toSwitch(known) : {}),
      );
  demand(reply, true);
};

export const isSameRoute = (one: StaticRouteEntry, other: StaticRouteEntry) =>
  one.target === other.target &&
  one.netmask === other.netmask &&
  isNull(one) === isNull(other) &&
  (isNull(one) || one.gateway === other.gateway);

/** Where all goes that has no route of its own, the way to the cloud among it. */
export const isDefault = ({ target, netmask }: StaticRouteEntry) => target === '0.0.0.0' && netmask === '0.0.0.0';

const OWN_MASK = '255.255.255.0';

/** Whether it leads away what lies next to the switch, which is reached at this address. */
export const cutsOff = ({ target, netmask }: StaticRouteEntry, ip = '') =>
  cacuNetMaskNum(netmask) >= cacuNetMaskNum(OWN_MASK) && isRepeatIPAddress(target, netmask, ip, OWN_MASK);

/** A route may lead to a single host, or to everything. */

export type RouteFaults = Partial<Record<'target' | 'netmask' | 'gateway', string>>;

export const routeFaults = (entry: StaticRouteEntry, others: StaticRouteEntry[]): RouteFaults => {
  const t = I18n.t;
  const { target, netmask, gateway } = entry;
  if (!isValidIpAddress(target)) return { target: t('components.needsIp') };
  if (!isMask(netmask)) return { netmask: t('components.needsMask') };
  if (!checkIsNetAddress(target, netmask)) {
    const ip = longToIp((ipToLong(target) & ipToLong(netmask)) >>> 0);
    return { target: t('switch.l3NotNetwork', { ip }) };
  }
  // Loops stay within the switch.
  if (target.startsWith('127.')) return { target: t('components.reservedAddress') };
  if (!isNull(entry) && !isHostAddress(gateway))
    return { gateway: t(isValidIpAddress(gateway) ? 'components.reservedAddress' : 'components.needsIp') };
  return others.some((one) => isSameRoute(one, entry)) ? { target: t('switch.l3RouteExists') } : {};
};

/** So many routes are deleted at once. */
export const MOST_AT_ONCE = 10;

/** Routes to one destination are chosen together. Undefined when there are too many already. */
export const toggleRoute = (
  chosen: StaticRouteEntry[],
  route: StaticRouteEntry,
  all: StaticRouteEntry[],
): StaticRouteEntry[] | undefined => {
  const goesThere = ({ target, netmask }: StaticRouteEntry) => target === route.target && netmask === route.netmask;
  if (chosen.includes(route)) return chosen.filter((one) => !goesThere(one));
  return chosen.length >= MOST_AT_ONCE
    ? undefined
    : [...chosen.filter((one) => !goesThere(one)), ...all.filter(goesThere)];
};
