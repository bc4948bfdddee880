import { sayHalfMade } from '#/core/changes/ensureSuccess';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { changeAtSwitch } from '#/model/switch/atSwitch';
import type { ShownPort } from '#/model/switch/panelRows';
import { formOf, mergeForm, type PortForm } from '#/model/switch/portForm';
import { groupOf } from '#/model/switch/portGroup';
import { carriedVlansOf, type VlanForm, writeVlans } from '#/model/switch/portVlans';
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

/** Returns the form as it is sent to the switch, with the list of all VLANs that the ports will carry. */
const asWritten = (form: VlanForm): VlanForm => ({ ...form, permitted: numExTora(carriedVlansOf(form)) });

/**
 * Returns the VLANs that a port gets: its current ones (`currentForm`), with only what the user has changed.
 * `sentForms`: what earlier tries to save have sent. Each of them may be stored, even if no answer came, so its values
 * count as the user's, not as another user's.
 */
const vlansAfter = (port: ShownPort, currentForm: PortForm, wantedForm: VlanForm, sentForms: VlanForm[]): PortForm => {
  const before = formOf(port);
  const after = { ...before, ...asWritten(wantedForm) };
  let form = mergeForm(before, { ...before, ...wantedForm }, currentForm);
  for (const sentForm of sentForms) {
    // If the port is a trunk now, a try to make it an access port isn't stored.
    const mayBeStored = sentForm.isTrunk || !currentForm.isTrunk;
    if (mayBeStored) form = mergeForm({ ...before, ...sentForm }, after, form);
  }
  return form;
};

/**
 * Sets at several ports what the user has changed in the form: trunk or access, their own VLAN, and the VLANs that they
 * let through. VLANs that another user has let through meanwhile stay. `triedForms`: what this screen has tried to save
 * so far; `wantedForm` is added to it.
 */
export const putIntoVlans = (
  device: SwitchTarget,
  ports: ShownPort[],
  wantedForm: VlanForm,
  triedForms: VlanForm[] = [],
): Promise<void> => {
  // If one of the ports or an earlier try had another value, the user has changed this setting: all ports get it.
  const earlierForms = [...ports.map(formOf), ...triedForms];
  const isChanged = (setting: 'isTrunk' | 'vlan') => earlierForms.some((form) => form[setting] !== wantedForm[setting]);
  const settingsForAll: Partial<VlanForm> = {
    ...(isChanged('isTrunk') && ({ isTrunk: wantedForm.isTrunk } satisfies Partial<VlanForm>)),
    ...(isChanged('vlan') && ({ vlan: wantedForm.vlan } satisfies Partial<VlanForm>)),
  };

  const sentForms = triedForms.map(asWritten);
  triedForms.push(wantedForm);
  return writeVlans(device, ports, (currentForm, port) => ({
    ...vlansAfter(port as ShownPort, currentForm, wantedForm, sentForms),
    ...settingsForAll,
  }));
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
