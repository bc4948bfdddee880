import { panelOf, portsOf } from '#/components/switch/panel';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { openedTool } from '#/features/switchPorts/tools/openedTool.fixture';
import { addGroup, readShownGroups, removeGroup } from '#/features/switchTools/device/groups';
import { refusalToJoin } from '#/features/switchTools/device/joinRules';
import { putIntoVlans, removeVlan } from '#/features/switchTools/device/vlanMembers';
import { faultOfPermitted, formOf } from '#/model/switch/portForm';
import { addVlan, faultOfNewVlan, readSwitchVlans, setVlanMode } from '#/model/switch/vlans';
import { isSwitch, switchSettingsOf } from '../../../simulator/site/switches';
import type { Device } from '../../../simulator/world';
import type { Change, Changes, Context, UserAction } from './Change';
import { VLANS } from './choices';
import { networkStateOf } from './networkState';

// A switch's page and its tools. Ports are named by switch and port, as in `networkState.ts`.

type Page = { context: Context; params: SwitchScreenParams; device: Device };

/** Returns a change that is made at a random switch, through the cloud or on site. */
const changeAtSwitch =
  (change: (page: Page) => Promise<UserAction | undefined>): Change =>
  async (context) => {
    const { sim, network, pick } = context;
    const ownDevices = sim.world.devices.filter(
      (otherDevice) => otherDevice.networkId === network.lnid && isSwitch(otherDevice),
    );
    const device = pick(ownDevices);
    if (!device) return undefined;
    const { hostName: name } = device;
    const fromNimbo = pick([true, false]);
    // An earlier change may have taken the phone off its Wi-Fi.
    const params = await openedTool(sim, name, fromNimbo).catch((error) => {
      if (fromNimbo) throw error;
    });
    const action = params && (await change({ context, params, device }));
    if (!action) return undefined;
    // The cloud reads the ports again.
    const afterwards = () => openedTool(sim, name, true);
    return { ...action, description: `${fromNimbo ? '' : 'on site, '}${name}: ${action.description}`, afterwards };
  };

/** Returns the ports without a connected device. */
const freePorts = ({ params, device }: Page) =>
  portsOf(panelOf(params)).filter(({ port }) => !device.ports[port]?.linkedTo);

const allPorts = ({ device }: Page) => device.ports.map(({ name }) => `${device.hostName} ${name}`);

const port = changeAtSwitch(async (page) => {
  const { params, device, context } = page;
  const { mode, vlans } = await readSwitchVlans(params);
  const [vlan, chosenPort] = [context.pick(vlans), context.pick(freePorts(page).slice(0, 3))];
  if (mode === 'FOOL' || !vlan || !chosenPort) return undefined;
  const isTrunk = context.pick([false, true]);
  const before = formOf(chosenPort);
  const wanted = { ...before, isTrunk, vlan, permitted: isTrunk ? vlans.join() : '' };
  if (faultOfPermitted(wanted, before, vlans, !params.isLoq)) return undefined;
  return {
    description: `port ${chosenPort.order} joins VLAN ${vlan}${isTrunk ? ', and passes all' : ''}`,
    about: [`${device.hostName} ${device.ports[chosenPort.port]?.name}`],
    save: () => putIntoVlans(params, [chosenPort], wanted),
  };
});

const newVlan = changeAtSwitch(async ({ params, context }) => {
  const { mode, vlans } = await readSwitchVlans(params);
  const vlan = context.pick(VLANS);
  if (mode === 'FOOL' || faultOfNewVlan(vlan, vlans, !params.isLoq)) return undefined;
  return { description: `also VLAN ${vlan}`, about: [], save: () => addVlan(params, Number(vlan)) };
});

/** This cuts off the devices in the VLAN. */
const deleteVlan = changeAtSwitch(async (page) => {
  const { params, context } = page;
  const vlan = context.pick((await readSwitchVlans(params)).vlans.filter((otherVlan) => otherVlan > 1));
  if (!vlan) return undefined;
  const save = () => removeVlan(params, vlan, portsOf(panelOf(params)));
  return { description: `without VLAN ${vlan}`, about: allPorts(page), cutsOff: [vlan], save };
});

/** With plug and play a switch passes on all VLANs. When it starts to manage them, it passes on none at first. */
const mode = changeAtSwitch(async (page) => {
  const { params, context } = page;
  if (!params.isLoq) return undefined;
  const isPlain = (await readSwitchVlans(params)).mode === 'FOOL';
  const cutsOff = isPlain ? networkStateOf(context.sim.world, context.network.lnid).wifis.map(({ vlan }) => vlan) : [];
  const wanted = isPlain ? 'MANAGE' : 'FOOL';
  const save = async () => {
    await setVlanMode(params, wanted);
    // On site the result may be unknown. The user then sees it on the switch's page.
    if (switchSettingsOf(page.device).vlanMode !== wanted) throw new Error('It is as before.');
  };
  return { description: isPlain ? 'VLANs' : 'plug and play', about: allPorts(page), cutsOff, save };
});

/** Joins two ports, or separates them. */
const group = changeAtSwitch(async (page) => {
  const { params, context } = page;
  if (params.isLoq) return undefined;
  const [known] = await readShownGroups(params);
  if (known) {
    return { description: 'ports parted', about: allPorts(page), save: () => removeGroup(params, known.aggregateport) };
  }
  const firstPort = context.pick(freePorts(page).slice(0, 3));
  const second =
    firstPort && freePorts(page).find((otherPort) => otherPort !== firstPort && !refusalToJoin(otherPort, [firstPort]));
  if (!firstPort || !second || refusalToJoin(firstPort, [])) return undefined;
  const save = () => addGroup(params, 1, [firstPort, second]);
  return { description: `ports ${firstPort.order} and ${second.order} joined`, about: allPorts(page), save };
});

export const switches: Changes = {
  'switch.port': port,
  'switch.newVlan': newVlan,
  'switch.deleteVlan': deleteVlan,
  'switch.mode': mode,
  'switch.group': group,
};
