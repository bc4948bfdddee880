import { deviceNamed, openedSwitch } from '#/components/switch/openedSwitch.fixture';
import { panelOf, portsOf } from '#/components/switch/panel';
import { saveLongReach } from '#/features/switchPorts/tools/longReach';
import { openedTool } from '#/features/switchPorts/tools/openedTool.fixture';
import { addGroup, removeGroup } from '#/features/switchTools/device/groups';
import { putIntoVlans, removeVlan } from '#/features/switchTools/device/vlanMembers';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { formOf } from '#/model/switch/portForm';
import { savePort } from '#/model/switch/savePort';
import { addVlan, readSwitchVlans } from '#/model/switch/vlans';
import { switchSettingsOf } from '../../../simulator/site/switches';
import type { Button, Sim } from './Change';
import { testEveryCut } from './everyCut';

const CORE = 'Core switch';

const SMART = 'Floor 2 switch';

const manageVlans = (sim: Sim, name: string) =>
  Object.assign(switchSettingsOf(deviceNamed(sim, name)), { vlanMode: 'MANAGE', vlans: [1, 10, 20, 30] });

const setPort = async (sim: Sim, name: string, fromNimbo: boolean): Promise<Button> => {
  manageVlans(sim, name);
  const { params, slots } = await openedSwitch(sim, name, fromNimbo);
  const port = portObjChangeToArray(await slots()).find((otherPort) => otherPort.port === 5);
  if (!port) throw new Error(`${name} has no such port.`);
  const before = formOf(port);
  return () => savePort(params, port, before, { ...before, isTrunk: false, vlan: 30, speed: '100M', duplex: 'Full' });
};

/** Opens a tool of the switch, and chooses two ports there. */
const openTool = async (sim: Sim, name: string, fromNimbo: boolean) => {
  const params = await openedTool(sim, name, fromNimbo);
  const allPorts = portsOf(panelOf(params));
  return { params, all: allPorts, chosen: allPorts.filter(({ port }) => port === 12 || port === 13) };
};

const joinVlan = async (sim: Sim, name: string, fromNimbo: boolean): Promise<Button> => {
  manageVlans(sim, name);
  const { params, chosen } = await openTool(sim, name, fromNimbo);
  return async () => {
    // The page reads the VLANs again after a failure.
    if (!(await readSwitchVlans(params)).vlans.includes(40)) await addVlan(params, 40);
    await putIntoVlans(params, chosen, { isTrunk: false, vlan: 40, permitted: '' });
  };
};

const deleteVlan = async (sim: Sim, name: string, fromNimbo: boolean): Promise<Button> => {
  manageVlans(sim, name);
  const { ports } = deviceNamed(sim, name);
  for (const position of [12, 13]) Object.assign(ports[position] ?? {}, { vlan: 20, tagged: [] });
  const { params, all } = await openTool(sim, name, fromNimbo);
  return () => removeVlan(params, 20, all);
};

const joinPorts = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  const { params, chosen } = await openTool(sim, CORE, fromNimbo);
  return () => addGroup(params, 4, chosen);
};

const partPorts = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  switchSettingsOf(deviceNamed(sim, CORE)).groups = { 4: [12, 13] };
  const { params } = await openTool(sim, CORE, fromNimbo);
  return () => removeGroup(params, 4);
};

const reachFar = async (sim: Sim, name: string, fromNimbo: boolean): Promise<Button> => {
  const { params, all } = await openTool(sim, name, fromNimbo);
  return () => saveLongReach(params, all.slice(2, 4), []);
};

const reachFarTogether = async (sim: Sim, fromNimbo: boolean): Promise<Button> => {
  switchSettingsOf(deviceNamed(sim, CORE)).groups = { 4: [12, 13] };
  const { params, chosen } = await openTool(sim, CORE, fromNimbo);
  return () => saveLongReach(params, chosen, []);
};

testEveryCut({
  'a port gets another VLAN and speed': { open: (sim) => setPort(sim, CORE, true) },
  'a port gets another VLAN and speed on site': { open: (sim) => setPort(sim, CORE, false) },
  "a smart switch's port gets another speed and VLAN": { open: (sim) => setPort(sim, SMART, true) },
  "a smart switch's port gets another speed and VLAN on site": { open: (sim) => setPort(sim, SMART, false) },
  'two ports join a new VLAN': { open: (sim) => joinVlan(sim, CORE, true) },
  'two ports join a new VLAN on site': { open: (sim) => joinVlan(sim, CORE, false) },
  'two ports of a smart switch join a new VLAN': { open: (sim) => joinVlan(sim, SMART, true) },
  'two ports of a smart switch join a new VLAN on site': { open: (sim) => joinVlan(sim, SMART, false) },
  'a VLAN is deleted that has ports': { open: (sim) => deleteVlan(sim, CORE, true) },
  'a VLAN is deleted that has ports, on site': { open: (sim) => deleteVlan(sim, CORE, false) },
  'a VLAN is deleted that has ports of a smart switch': { open: (sim) => deleteVlan(sim, SMART, true) },
  'a VLAN is deleted that has ports of a smart switch, on site': { open: (sim) => deleteVlan(sim, SMART, false) },
  'two ports become one': { open: (sim) => joinPorts(sim, true) },
  'two ports become one on site': { open: (sim) => joinPorts(sim, false) },
  'two ports that were one part': { open: (sim) => partPorts(sim, true) },
  'two ports that were one part on site': { open: (sim) => partPorts(sim, false) },
  'two ports get a long reach': { open: (sim) => reachFar(sim, CORE, true) },
  'two ports get a long reach on site': { open: (sim) => reachFar(sim, CORE, false) },
  'two ports that are one get a long reach': { open: (sim) => reachFarTogether(sim, true) },
  'two ports that are one get a long reach on site': { open: (sim) => reachFarTogether(sim, false) },
  'two ports of a smart switch get a long reach on site': { open: (sim) => reachFar(sim, SMART, false) },
});
