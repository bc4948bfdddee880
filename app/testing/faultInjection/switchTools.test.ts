import { deviceNamed } from '#/components/switch/openedSwitch.fixture';
import { panelOf, portsOf } from '#/components/switch/panel';
import { storeInterface } from '#/features/switchPorts/tools/layer3/changeInterface';
import { formOf } from '#/features/switchPorts/tools/layer3/interfaceForm';
import { readLayer3 } from '#/features/switchPorts/tools/layer3/interfaces';
import { convertPorts } from '#/features/switchPorts/tools/mediaType';
import { openedTool } from '#/features/switchPorts/tools/openedTool.fixture';
import { readRoutes, removeRoutes, storeRoute } from '#/features/switchPorts/tools/staticRoutes/staticRoutes';
import { findLoopSwitches, readSwitch, setLoop } from '#/features/switchTools/network/loops';
import { findSnoopSwitches, readSnoopSwitch, writeSnooping } from '#/features/switchTools/network/snooping';
import { markPorts } from '#/model/switch/markPorts';
import { describePort } from '#/model/switch/savePort';
import { setVlanMode } from '#/model/switch/vlans';
import { switchSettingsOf } from '../../../simulator/site/switches';
import type { Button, Changes, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, openNetwork } from './places';

const CORE = 'Core switch';
const SMART = 'Floor 2 switch';

/** Opens the hotel for a tool that lists all its switches. `pick` returns the one with this name. */
const openSite = async (sim: Sim, name: string, fromNimbo: boolean) => {
  const target = { network: await openNetwork(sim, HOTEL, fromNimbo), fromNimbo };
  const { serialNumber } = deviceNamed(sim, name);
  const pick = <One extends { serialNumber: string }>(all: One[]) => {
    const found = all.find((one) => one.serialNumber === serialNumber);
    if (!found) throw new Error(`${name} is not there.`);
    return found;
  };
  return { site: target, pick };
};

const guard = async (sim: Sim, name: string, fromNimbo: boolean): Promise<Button> => {
  const { site, pick } = await openSite(sim, name, fromNimbo);
  const device = await readSwitch(site, pick(await findLoopSwitches(site)));
  return async () => {
    const { errorMsg } = await setLoop(site, device, true);
    if (errorMsg) throw new Error(errorMsg);
  };
};

const snoop = async (sim: Sim, name: string, fromNimbo: boolean, isOn = true): Promise<Button> => {
  const { site, pick } = await openSite(sim, name, fromNimbo);
  const device = await readSnoopSwitch(site, pick(await findSnoopSwitches(site)));
  return () => writeSnooping(site, device, isOn, [9, 14]);
};

/** Two joined ports lead from the switch to the gateway. */
const snoopJoined = (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  switchSettingsOf(deviceNamed(sim, CORE)).groups = { 3: [0, 11] };
  return snoop(sim, CORE, fromNimbo);
};

const snoopNoMore = (sim: Sim, name: string, fromNimbo: boolean): Promise<Button> => {
  switchSettingsOf(deviceNamed(sim, name)).snooping = { enable: true, option82: false, ports: [0, 9, 14] };
  return snoop(sim, name, fromNimbo, false);
};

const route = { target: '10.9.0.0', netmask: '255.255.0.0', gateway: '10.0.0.9', intf: '' };

const changeRoute = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  const params = await openedTool(sim, CORE, fromNimbo);
  await storeRoute(params, route);
  const [opened] = (await readRoutes(params)).l3StaticRouteList;
  return () => storeRoute(params, { ...route, gateway: '10.0.0.8' }, opened);
};

const deleteRoute = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  const params = await openedTool(sim, CORE, fromNimbo);
  await storeRoute(params, route);
  const { l3StaticRouteList } = await readRoutes(params);
  return () => removeRoutes(params, l3StaticRouteList);
};

const changeInterface = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  switchSettingsOf(deviceNamed(sim, CORE)).vlans = [1, 20];
  const params = await openedTool(sim, CORE, fromNimbo);
  const ports = portsOf(panelOf(params));
  const form = { ...formOf(), vlanId: 20, ipAddr: '10.20.0.1', mask: '255.255.255.0' };
  await storeInterface(params, ports, form);
  const [opened] = (await readLayer3(params, ports)).l3ConfigList;
  return () => storeInterface(params, ports, { ...formOf(opened), ipAddr: '10.20.0.9' }, opened);
};

const convert = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  const params = await openedTool(sim, CORE, fromNimbo);
  const ports = portsOf(panelOf(params)).filter(({ media_flag }) => media_flag === 1);
  return () => convertPorts(params, ports, { eee: 1 });
};

const bothWays = (what: string, open: (sim: Sim, fromNimbo: boolean) => Promise<Button>): Changes => ({
  [what]: { open: (sim) => open(sim, true) },
  [`${what} on site`]: { open: (sim) => open(sim, false) },
});

testEveryCut({
  ...bothWays('a switch guards itself against loops', (sim, fromNimbo) => guard(sim, CORE, fromNimbo)),
  ...bothWays('a smart switch guards itself against loops', (sim, fromNimbo) => guard(sim, SMART, fromNimbo)),
  ...bothWays('a switch watches DHCP', (sim, fromNimbo) => snoop(sim, CORE, fromNimbo)),
  ...bothWays('a switch with joined ports watches DHCP', snoopJoined),
  ...bothWays('a switch stops watching DHCP', (sim, fromNimbo) => snoopNoMore(sim, CORE, fromNimbo)),
  ...bothWays('a smart switch stops watching DHCP', (sim, fromNimbo) => snoopNoMore(sim, SMART, fromNimbo)),
  ...bothWays('a smart switch watches DHCP', (sim, fromNimbo) => snoop(sim, SMART, fromNimbo)),
  ...bothWays('a static route gets another next hop', changeRoute),
  ...bothWays('a static route is deleted', deleteRoute),
  ...bothWays('a layer-3 interface gets another address', changeInterface),
  ...bothWays('ports take the other medium', convert),
  'a port is described': {
    open: async (sim) => {
      const params = await openedTool(sim, CORE, true);
      const [port] = portsOf(panelOf(params)).slice(4);
      if (!port) throw new Error('no ports');
      return () => describePort(params, port, 'Bar');
    },
  },
  'ports are marked with the type of their devices': {
    open: async (sim) => {
      const params = await openedTool(sim, CORE, true);
      return () => markPorts(params, ['Gi5', 'Gi7'], 'CAMERA');
    },
  },
  'a smart switch manages its VLANs': {
    open: async (sim) => {
      const params = await openedTool(sim, SMART, true);
      return () => setVlanMode(params, 'MANAGE');
    },
  },
});
