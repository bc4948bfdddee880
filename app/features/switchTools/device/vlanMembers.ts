import { askSwitch } from '#/components/switch/askSwitch';
import { demand, demandDone } from '#/components/switch/demand';
import { groupOf } from '#/components/switch/panel';
import { formOf, mergeForm } from '#/components/switch/portForm';
import { type VlanForm, writeVlans } from '#/components/switch/portVlans';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { addVlan } from '#/components/switch/switchVlans';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { callInTenant } from '#/services/cloud/tenants';
import { delVlanRequest, getVlanList } from '#/services/switch/cloud/vlans';
import { loqDelVlan, loqGetVlanList } from '#/services/switch/loq/loqVlans';
import { type GroupPort, switchCodes, type VlanEntry } from '#/services/switch/SwitchPort';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { fepGetVlanList } from '#/services/switch/webApi/switchReads';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;

/** `forbid`: the switch needs it. */
type Vlan = VlanEntry & { forbid?: boolean };

/** What the cloud says to a VLAN that the switch has. */
const EXISTS_IN_CLOUD = 7251;

const groupPorts = () => store.getState().switch.aggregatePortData as GroupPort[];

/** The switch's VLANs, with the ports that carry them. */
export const readVlanEntries = async ({ network, item, fromNimbo, isLoq }: Switch): Promise<Vlan[]> => {
  const reply = await (fromNimbo
    ? callInTenant(network, () => getVlanList(item.serialNumber))
    : askSwitch({ network, item }, isLoq ? loqGetVlanList : fepGetVlanList));
  return demand(reply, 'switch.vlansUnread').data ?? [];
};

/** Gives the switch a VLAN, unless it has it by now. */
export const needVlan = async (device: Switch, id: number) => {
  const reply = await addVlan(device, `${id}`);
  const isThere = reply.code === switchCodes.vlanExists || reply.code === EXISTS_IN_CLOUD;
  if (isThere) return;
  const isDone = async () => (await readVlanEntries(device)).some(({ vlanId }) => Number(vlanId) === id);
  await demandDone(reply, isDone, 'switch.failedAddVlan');
};

/** The names of the ports that carry it. */
export const membersIn = ({ ports }: VlanEntry): string[] => `${ports ?? ''}`.split(',').filter(Boolean);

/** Puts ports into these VLANs. What somebody else has let through since they were chosen stays. */
export const putIntoVlans = (device: Switch, ports: ShownPort[], wanted: VlanForm) => {
  // What is new for one of them is meant for all.
  const isNew = (part: 'isTrunk' | 'vlan') => ports.some((port) => formOf(port)[part] !== wanted[part]);
  const meant = {
    ...(isNew('isTrunk') && { isTrunk: wanted.isTrunk }),
    ...(isNew('vlan') && { vlan: wanted.vlan }),
  };
  return writeVlans(device, ports, (now, port) => {
    const before = formOf(port as ShownPort);
    return { ...mergeForm(before, { ...before, ...wanted }, now), ...meant };
  });
};

const DEFAULT = 1;

/**
 * Deletes a VLAN. Ports whose own it is go back to the default one before. Trunks go on letting it through, should it come
 * back; only smart switches know no VLAN that isn't there. `ports`: the panel's.
 */
export const removeVlan = async (device: Switch, id: number, ports: ShownPort[]) => {
  const { network, item, fromNimbo, isLoq } = device;
  const isIt = ({ vlanId }: Vlan) => Number(vlanId) === id;
  const entries = await readVlanEntries(device);
  if (!entries.some(isIt)) return;

  /** Through the cloud each port is a request: only those are asked whose own VLAN it can be. */
  const mayChange = (port: ShownPort) => {
    const group = groupPorts().find(({ aggregate_port }) => Number(aggregate_port) === groupOf(port));
    const carries = entries.filter((entry) =>
      membersIn(entry).some((name) => name === port.alias || name === group?.alias),
    );
    return carries.some(isIt) && (isLoq || carries.length === 1 || Number(port.vlan) === id);
  };
  await writeVlans(device, fromNimbo ? ports.filter(mayChange) : ports, (now) => {
    const vlan = now.vlan === id ? DEFAULT : now.vlan;
    if (!isLoq) return now.vlan === id ? { ...now, vlan } : undefined;
    const named = vlansIn(now.permitted);
    if (now.vlan !== id && !named.includes(id)) return undefined;
    const left = vlansIn([...named.filter((one) => one !== id), vlan]);
    return { isTrunk: left.length > 1, vlan, permitted: numExTora(left) };
  });

  const remove = (ip: string, login: string): Promise<{ code: number; msg?: string }> =>
    isLoq ? loqDelVlan(ip, login, id) : kestroGetPortCommon(ip, login, 'devConfig.del', 'vlan', { v: `${id}` }, true);
  const reply = await (fromNimbo
    ? callInTenant(network, () => delVlanRequest(item.serialNumber, id))
    : askSwitch({ network, item }, remove));
  await demandDone(reply, async () => !(await readVlanEntries(device)).some(isIt), 'switch.vlanDelFailed');
};

export const MOST_VLANS = { smart: 16, managed: 4094 };

export const checkVlanId = (text: string) =>
  /^[1-9]\d{0,3}$/.test(text) && Number(text) <= 4094 ? '' : I18n.t('switch.vlanIdRule');
