import { demand } from '#/components/switch/demand';
import { groupOf } from '#/components/switch/panel';
import { formOf, type PortForm } from '#/components/switch/portForm';
import { savePort } from '#/components/switch/savePort';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { addVlan } from '#/components/switch/switchVlans';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { delVlanRequest, getVlanList } from '#/services/switch/cloud/vlans';
import { loqAddPortsToVlan, loqDelVlan, loqGetVlanList } from '#/services/switch/loq/loqVlans';
import { type GroupPort, switchCodes, type VlanEntry } from '#/services/switch/SwitchPort';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { fepGetVlanList, loqAddPortsToVlanFep } from '#/services/switch/webApi/switchReads';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;
export type VlanForm = Pick<PortForm, 'isTrunk' | 'vlan' | 'permitted'>;

/** `forbid`: the switch needs it. */
type Vlan = VlanEntry & { forbid?: boolean };

/** What the cloud says to a VLAN that the switch has. */
const EXISTS_IN_CLOUD = 7251;

const groupPorts = () => store.getState().switch.aggregatePortData as GroupPort[];

/** The switch's VLANs, with the ports that carry them. */
export const readVlanEntries = async ({ network, item, fromNimbo, isLoq }: Switch): Promise<Vlan[]> => {
  const { serialNumber, ip = '', kestroUserToken: login = '' } = item;
  const reply = fromNimbo
    ? await callInTenant(network, () => getVlanList(serialNumber))
    : await (isLoq ? loqGetVlanList(ip, login) : fepGetVlanList(ip, login));
  return demand(reply, 'switch.vlansUnread').data ?? [];
};

/** Gives the switch a VLAN, unless it has it by now. */
export const needVlan = async (device: Switch, id: number) => {
  const reply = await addVlan(device, `${id}`);
  const isThere = reply.code === switchCodes.vlanExists || reply.code === EXISTS_IN_CLOUD;
  if (!isThere) demand(reply, 'switch.failedAddVlan');
};

/** The names of the ports that carry it. */
export const membersIn = ({ ports }: VlanEntry): string[] => `${ports ?? ''}`.split(',').filter(Boolean);

/** The group's own number stands for its members. */
const numbersOf = (ports: ShownPort[]): number[] => {
  const own = (port: ShownPort) =>
    groupPorts().find(({ aggregate_port }) => groupOf(port) > 0 && Number(aggregate_port) === groupOf(port))?.port;
  return [...new Set(ports.map((port) => own(port) ?? port.port))];
};

/** Puts ports into these VLANs. Ports of a group are set together. */
export const putIntoVlans = async (device: Switch, ports: ShownPort[], { isTrunk, vlan, permitted }: VlanForm) => {
  const { network, item, fromNimbo, isLoq } = device;
  const { serialNumber: sn, ip = '', kestroUserToken: login = '' } = item;
  // A trunk carries its native VLAN too.
  const carried = isTrunk ? [...new Set([...vlansIn(permitted), vlan])].sort((a, b) => a - b) : [];
  const type = isTrunk ? 'Trunk' : 'Access';
  if (fromNimbo) {
    const settings = { type, layer3PortEnable: false, vlan, ...(isTrunk && { vlanList: numExTora(carried) }) };
    const group = groupOf(ports.at(-1) as ShownPort);
    const members = group > 0 ? {} : { ports: ports.map(({ port }) => port) };
    demand(await withTenant(network, () => putPortsAll({ ...settings, ...members }, sn, group)), 'switch.vlanDiviFail');
    return;
  }
  const write = isLoq
    ? loqAddPortsToVlan(ip, login, vlan, numbersOf(ports), carried)
    : loqAddPortsToVlanFep(ip, login, { vlanId: vlan, vlanIdList: carried }, numbersOf(ports), type);
  demand(await write, 'switch.vlanDiviFail');
};

const DEFAULT = 1;

/** What a port carries without this VLAN. `carried`: what the switch says that it carries now. */
const without = (port: Parameters<typeof formOf>[0], carried: number[], id: number): VlanForm => {
  const { isTrunk, vlan, permitted } = formOf(port);
  const others = [...vlansIn(permitted), ...carried].filter((one) => one !== id);
  return {
    isTrunk: isTrunk || carried.length > 1,
    vlan: vlan === id ? DEFAULT : vlan,
    permitted: numExTora(others.length ? others : [DEFAULT]),
  };
};

/**
 * Deletes a VLAN. Access ports go back to the default one before, and trunks keep all others that they carry. `ports`: the
 * panel's; who is a member is read anew.
 */
export const removeVlan = async (device: Switch, id: number, ports: ShownPort[]) => {
  const { network, item, fromNimbo, isLoq } = device;
  const { serialNumber, ip = '', kestroUserToken: login = '' } = item;
  const entries = await readVlanEntries(device);
  if (!entries.some(({ vlanId }) => Number(vlanId) === id)) return;
  const carriedBy = (alias = '') =>
    entries.filter((entry) => membersIn(entry).includes(alias)).map(({ vlanId }) => Number(vlanId));
  const isMember = ({ alias }: { alias?: string }) => carriedBy(alias).includes(id);

  const single = ports.filter((port) => groupOf(port) < 1 && isMember(port));
  const isTrunk = (port: ShownPort) => port.type === 'Trunk' || carriedBy(port.alias).length > 1;
  const access = single.filter((port) => !isTrunk(port));
  if (access.length) await putIntoVlans(device, access, { isTrunk: false, vlan: DEFAULT, permitted: '' });
  for (const port of single.filter(isTrunk)) {
    const after = without(port, carriedBy(port.alias), id);
    const before = { ...formOf(port), ...after, vlan: formOf(port).vlan };
    const permitted = numExTora([...vlansIn(after.permitted), id]);
    await savePort(device, port, { ...before, permitted }, { ...before, ...after });
  }
  // A group is named itself, or by its members.
  for (const group of new Set(ports.map(groupOf).filter((number) => number > 0))) {
    const members = ports.filter((port) => groupOf(port) === group);
    const own = groupPorts().find(({ aggregate_port }) => Number(aggregate_port) === group);
    const named = [own, ...members].find((one) => one && isMember(one));
    if (named) await putIntoVlans(device, members, without(own ?? named, carriedBy(named.alias), id));
  }

  const reply = await (fromNimbo
    ? callInTenant(network, () => delVlanRequest(serialNumber, id))
    : isLoq
      ? loqDelVlan(ip, login, id)
      : kestroGetPortCommon(ip, login, 'devConfig.del', 'vlan', { v: `${id}` }, true));
  demand(reply, 'switch.vlanDelFailed');
};

export const MOST_VLANS = { smart: 16, managed: 4094 };

export const checkVlanId = (text: string) =>
  /^[1-9]\d{0,3}$/.test(text) && Number(text) <= 4094 ? '' : I18n.t('switch.vlanIdRule');
