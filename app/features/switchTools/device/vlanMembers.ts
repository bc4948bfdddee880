import { sayHalfMade } from '#/core/changes/ensureSuccess';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { changeAtSwitch } from '#/model/switch/atSwitch';
import type { ShownPort } from '#/model/switch/panelRows';
import { formOf, mergeForm, type PortForm } from '#/model/switch/portForm';
import { groupOf } from '#/model/switch/portGroup';
import { type VlanForm, writeVlans } from '#/model/switch/portVlans';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import { readVlanEntries } from '#/model/switch/vlans';
import { delVlanRequest } from '#/services/switch/cloud/vlans';
import { loqDelVlan } from '#/services/switch/loq/loqVlans';
import type { GroupPort, ServiceResult, VlanEntry } from '#/services/switch/SwitchPort';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';

const groupPorts = () => store.getState().switch.aggregatePortData as GroupPort[];

/** Returns the names of the ports that carry a VLAN. */
export const membersIn = ({ ports }: VlanEntry): string[] => `${ports ?? ''}`.split(',').filter(Boolean);

/**
 * Sets at several ports what the user has changed in the form: trunk or access, their own VLAN, and the VLANs that they
 * let through. VLANs that another user has let through meanwhile stay. `isRepeated`: an earlier save may have arrived, so
 * the ports get the whole form.
 */
export const putIntoVlans = (
  device: SwitchTarget,
  ports: ShownPort[],
  wantedForm: VlanForm,
  isRepeated = false,
): Promise<void> => {
  // If one of the ports had another value, the user has changed this setting: all ports get it.
  const isChanged = (setting: 'isTrunk' | 'vlan') =>
    ports.some((port) => formOf(port)[setting] !== wantedForm[setting]);
  const settingsForAll: Partial<VlanForm> = {
    ...(isChanged('isTrunk') && ({ isTrunk: wantedForm.isTrunk } satisfies Partial<VlanForm>)),
    ...(isChanged('vlan') && ({ vlan: wantedForm.vlan } satisfies Partial<VlanForm>)),
  };
  return writeVlans(device, ports, (currentForm, port) => {
    if (isRepeated) return wantedForm;
    const before = formOf(port);
    return { ...mergeForm(before, { ...before, ...wantedForm }, currentForm), ...settingsForAll };
  });
};

const DEFAULT_VLAN = 1;

/**
 * Returns the settings of a port once the VLAN `id` is deleted, or undefined if they needn't change. `isLoq`: the
 * switch is a smart one.
 */
const vlansWithout = (id: number, currentForm: PortForm, isLoq: boolean): VlanForm | undefined => {
  const isNative = currentForm.vlan === id;
  const vlan = isNative ? DEFAULT_VLAN : currentForm.vlan;
  // Managed switches allow trunks to list a missing VLAN, smart ones don't.
  if (!isLoq) return isNative ? { ...currentForm, vlan } : undefined;
  const permitted = vlansIn(currentForm.permitted);
  if (!isNative && !permitted.includes(id)) return undefined;
  const remainingVlans = vlansIn([...permitted.filter((permittedId) => permittedId !== id), vlan]);
  return { isTrunk: remainingVlans.length > 1, vlan, permitted: numExTora(remainingVlans) };
};

/**
 * Deletes a VLAN from a switch. Before that, the ports that belong to it go back to VLAN 1. Does nothing if the switch
 * doesn't have it any more. `ports`: all ports of the switch. `isLoq`: the switch is a smart one.
 */
export const removeVlan = async (device: SwitchTarget, id: number, ports: ShownPort[]) => {
  const { item, fromNimbo, isLoq } = device;
  const isThisVlan = ({ vlanId }: VlanEntry) => Number(vlanId) === id;
  const entries = await readVlanEntries(device);
  // Every switch has at least one.
  if (!entries.length) throw new Error(I18n.t('utils.getVlanListFail'));
  if (!entries.some(isThisVlan)) return;

  /** Returns whether a port or its group belongs to the VLAN, so that its settings have to change. */
  const mayBeIn = (port: ShownPort) => {
    const group = groupPorts().find(({ aggregate_port }) => Number(aggregate_port) === groupOf(port));
    const vlansOfPort = entries.filter((entry) =>
      membersIn(entry).some((name) => name === port.alias || name === group?.alias),
    );
    // On a managed switch, a trunk may go on listing a VLAN that is gone.
    return vlansOfPort.some(isThisVlan) && (isLoq || vlansOfPort.length === 1 || Number(port.vlan) === id);
  };
  // Through the cloud (`fromNimbo`) each port needs a request.
  const changedPorts = fromNimbo ? ports.filter(mayBeIn) : ports;
  let havePortsLeft = false;
  await writeVlans(device, changedPorts, (currentForm) => {
    const form = vlansWithout(id, currentForm, isLoq);
    havePortsLeft ||= !!form;
    return form;
  });

  const remove = (ip: string, login: string): Promise<Pick<ServiceResult, 'code'>> =>
    isLoq ? loqDelVlan(ip, login, id) : kestroGetPortCommon(ip, login, 'devConfig.del', 'vlan', { v: `${id}` }, true);
  await changeAtSwitch(
    device,
    () => delVlanRequest(item.serialNumber, id),
    remove,
    async () => !(await readVlanEntries(device)).some(isThisVlan),
  ).catch(sayHalfMade(havePortsLeft));
};
