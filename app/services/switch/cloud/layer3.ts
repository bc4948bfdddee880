/*
 * Reads what a switch model can do on layer 3, and reads and changes the layer-3 interfaces and
 * static routes of one switch through the cloud. Abilities are looked up by product class, while
 * the other calls take a serial number. Most calls are built by `switchRead` or `switchWrite`,
 * which add the timeout and the failure text; those built straight on `cloudCall` set these fields
 * themselves. Writes return no `data`, so a caller sees their effect only by reading again.
 */
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';
import { getCloudAbility } from '#/services/cloud/deviceTypes';
import { noRouteAbility, type RouteAbility } from '#/services/switch/SwitchPort';
import { dataOf, SWITCH_TIMEOUT_MS, switchRead, switchWrite } from './calls';

const { nimboPath } = Urls;

/** What a model can do on layer 3. If that can't be read, it counts as nothing. */
export const getSwtichAbility = async (productClass: string): Promise<RouteAbility> => {
  // The names looked up below must be in this list too: a count that isn't in the answer silently
  // becomes 0.
  const names = ['l3_support', 'l3_intf_num', 'static_dhcp_num', 'ipv4_route_num'];
  const { success, ability } = await getCloudAbility(productClass, names);
  // `String` lets the number 1 and the text "1" both count as support. A failed read and a model
  // without support give the same result, so callers can't tell them apart.
  if (!success || String(ability?.l3_support) !== '1') return noRouteAbility;
  // The counts are parsed from text: "32" gives 32, while a missing or unreadable one gives NaN,
  // which `|| 0` turns into 0.
  const countOf = (name: string) => Number.parseInt(ability?.[name] ?? '', 10) || 0;
  return {
    isSupport: true,
    intfNum: countOf('l3_intf_num'),
    staticDhcpNum: countOf('static_dhcp_num'),
    ipv4RouteNum: countOf('ipv4_route_num'),
  };
};

/** Whether the switch can serve DHCP, and how. */
export const getSwitchDhcpSupport = cloudCall(
  (sn: string): CloudRequest<{ supportSecondaryIp: boolean }> => ({
    method: 'GET',
    route: route`/service/api/conf/switch/dhcp/staus/${sn}?access_token=`,
    data: {},
    timeout: SWITCH_TIMEOUT_MS,
    failure: { code: -1 },
  }),
);

/** An interface on a VLAN, a port or a group; `lpid` is the port's number, or the group's. */
export type L3Interface = {
  id?: number | string;
  iftype: string;
  lpid?: number;
  vlan?: number;
  proto?: string;
  ipaddr?: string;
  netmask?: string;
  dhcpEnable?: string;
  ipStart?: string;
  ipNum?: number | string;
  leaseTime?: number | string;
  secondaryIpList?: unknown[];
};

/**
 * The calls that update or delete a route take its `id` as an argument of their own and put it in
 * the address, not just in this data.
 */
export type StaticRoute = {
  id?: number | string;
  network: string;
  networkmask: string;
  nextIntf?: string;
  nextHop: string;
  effective?: unknown;
};

/** Returns a text such as "The layer-3 interfaces could not be read". */
const failTextFor = (textKey: 'switch.l3InterfaceInfoFail' | 'switch.l3StaticRouteInfoFail', operation: string) => () =>
  I18n.t(textKey + operation);

export const getL3InterfaceInfoNimbo = switchRead(
  failTextFor('switch.l3InterfaceInfoFail', 'Get'),
  (sn: string): CloudRequest<{ data: L3Interface[] }> => ({
    method: 'GET',
    route: nimboPath.getSwitchL3InterfaceInfo(sn),
    data: {},
    quiet: true,
  }),
  dataOf,
);

/**
 * One call serves for new and for changed interfaces. `id` is optional in the data and isn't
 * checked here.
 */
export const addOrUpdateL3InterfaceNimbo = switchWrite(
  failTextFor('switch.l3InterfaceInfoFail', 'Save'),
  (sn: string, data: L3Interface) => ({
    method: 'POST',
    route: nimboPath.addOrUpdateSwitchL3Interface(sn),
    data,
    quiet: true,
  }),
);

export const deleteL3InterfaceNimbo = switchWrite(
  failTextFor('switch.l3InterfaceInfoFail', 'Delete'),
  (sn: string, id: number | string) => ({
    method: 'DELETE',
    route: nimboPath.deleteSwitchL3Interface(sn, id),
    data: {},
    quiet: true,
  }),
);

/**
 * Unlike the interfaces, the routes come back as `routeList` and not as `data`, which is why this
 * isn't a `switchRead`.
 */
export const getL3StaticRouteInfoNimbo = cloudCall(
  (sn: string): CloudRequest<{ routeList: StaticRoute[] }> => ({
    method: 'GET',
    route: nimboPath.getSwitchL3StaticRouteInfo(sn, 1, 2000),
    data: {},
    timeout: SWITCH_TIMEOUT_MS,
    quiet: true,
    failure: { code: -1, msg: failTextFor('switch.l3StaticRouteInfoFail', 'Get')() },
  }),
  ({ code, msg, routeList }) => ({ code, msg, routeList }),
);

export const addL3StaticRouteNimbo = switchWrite(
  failTextFor('switch.l3StaticRouteInfoFail', 'Add'),
  (sn: string, data: StaticRoute) => ({
    method: 'POST',
    route: nimboPath.addSwitchL3StaticRoute(sn),
    data,
    quiet: true,
  }),
);

/**
 * Kept as a function so that the text is looked up at each request, not once when the module
 * loads.
 */
const updateFailed = failTextFor('switch.l3StaticRouteInfoFail', 'Update');

/** `msg` is always the text for a failure. `success` tells whether there was one. */
export const updateL3StaticRouteNimbo = cloudCall(
  (sn: string, id: number | string, data: StaticRoute) => ({
    method: 'PUT',
    route: nimboPath.updateSwitchL3StaticRoute(sn, id),
    data,
    timeout: SWITCH_TIMEOUT_MS,
    quiet: true,
    failure: { code: -1, msg: updateFailed() },
  }),
  ({ code }) => ({ code, msg: updateFailed() }),
);

/**
 * Takes a list even for a single route, whereas `deleteL3InterfaceNimbo` takes one id.
 */
export const deleteL3StaticRouteNimbo = switchWrite(
  failTextFor('switch.l3StaticRouteInfoFail', 'Delete'),
  (sn: string, ids: (number | string)[]) => ({
    method: 'DELETE',
    route: nimboPath.deleteSwitchL3StaticRoute(sn, ids),
    data: {},
    quiet: true,
  }),
);
