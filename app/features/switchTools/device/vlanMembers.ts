import { formOf, type PortForm } from '#/components/switch/portForm';
import { savePort } from '#/components/switch/savePort';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { delVlanRequest, getVlanList } from '#/services/switch/cloud/vlans';
import { loqAddPortsToVlan, loqDelVlan, loqGetVlanList } from '#/services/switch/loq/loqVlans';
import type { GroupPort, VlanEntry } from '#/services/switch/SwitchPort';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { fepGetVlanList, loqAddPortsToVlanFep } from '#/services/switch/webApi/switchReads';
import { demand } from './groups';
import { groupOf } from './panel';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;
export type VlanForm = Pick<PortForm, 'isTrunk' | 'vlan' | 'permitted'>;

/** `forbid`: the switch needs it. */
type Vlan = VlanEntry & { forbid?: boolean };

const groupPorts = () => store.getState().switch.aggregatePortData as GroupPort[];

/** The switch's VLANs, with the ports that carry them. */
export const readVlanEntries = async ({ network, item, fromNimbo, isLoq }: Switch): Promise<Vlan[]> => {
  const { serialNumber, ip = '', kestroUserToken: login = '' } = item;
  const reply = fromNimbo
    ? await callInTenant(network, () => getVlanList(serialNumber))
    : await (isLoq ? loqGetVlanList(ip, login) : fepGetVlanList(ip, login));
  return demand(reply, 'switch.vlansUnread').data ?? [];
};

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

/** What a port carries without this VLAN. */
const without = (form: VlanForm, id: number): VlanForm => {
  const others = vlansIn(form.permitted).filter((vlan) => vlan !== id);
  const vlan = form.vlan === id ? DEFAULT : form.vlan;
  return { isTrunk: form.isTrunk, vlan, permitted: numExTora(others.length ? others : [DEFAULT]) };
};

/**
 * Deletes a VLAN. Access ports go back to the default one before, and trunks keep all others that they carry. `ports`: the
 * panel's; who is a member is read anew.
 */
export const removeVlan = async (device: Switch, id: number, ports: ShownPort[]) => {
  const { network, item, fromNimbo, isLoq } = device;
  const { serialNumber, ip = '', kestroUserToken: login = '' } = item;
  const entry = (await readVlanEntries(device)).find(({ vlanId }) => Number(vlanId) === id);
  if (!entry) return;
  const names = entry.ports.split(',').filter(Boolean);
  const members = ports.filter(({ alias }) => names.includes(alias));
  const groups = new Map(members.filter((port) => groupOf(port) > 0).map((port) => [groupOf(port), port]));
  const single = members.filter((port) => groupOf(port) < 1);
  const access = single.filter(({ type }) => type !== 'Trunk');
  if (access.length) await putIntoVlans(device, access, { isTrunk: false, vlan: DEFAULT, permitted: '' });
  for (const port of [...groups.values()]) await putIntoVlans(device, [port], without(formOf(port), id));
  for (const port of single.filter(({ type }) => type === 'Trunk')) {
    const before = formOf(port);
    await savePort(device, port, before, { ...before, ...without(before, id) });
  }
  const remove = fromNimbo
    ? callInTenant(network, () => delVlanRequest(serialNumber, id))
    : isLoq
      ? loqDelVlan(ip, login, id)
      : kestroGetPortCommon(ip, login, 'devConfig.del', 'vlan', { v: `${id}` }, true);
  const reply = await remove;
  demand(reply, 'switch.vlanDelFailed');
};

export const MOST_VLANS = { smart: 16, managed: 4094 };

export const checkVlanId = (text: string) =>
  /^[1-9]\d{0,3}$/.test(text) && Number(text) <= 4094 ? '' : I18n.t('switch.vlanIdRule');
