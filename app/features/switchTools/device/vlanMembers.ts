import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { changeAtSwitch } from '#/model/switch/atSwitch';
import type { ShownPort } from '#/model/switch/panelRows';
import { formOf, mergeForm, type PortForm } from '#/model/switch/portForm';
import { groupOf } from '#/model/switch/portGroup';
import { carried, type VlanForm, writeVlans } from '#/model/switch/portVlans';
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

const asWritten = (form: VlanForm): VlanForm => ({ ...form, permitted: numExTora(carried(form)) });

/**
 * Puts ports into these VLANs. What another user has let through meanwhile stays. `tried`: what the form has sent so far, which
 * may be stored even if no answer came.
 */
export const putIntoVlans = (
  device: SwitchTarget,
  ports: ShownPort[],
  wantedForm: VlanForm,
  tried: VlanForm[] = [],
) => {
  const earlier = [...ports.map(formOf), ...tried];
  const sentForms = tried.map(asWritten);
  tried.push(wantedForm);
  // A change for one of the ports is meant for all.
  const isNew = (part: 'isTrunk' | 'vlan') => earlier.some((form) => form[part] !== wantedForm[part]);
  const meant = {
    ...(isNew('isTrunk') && { isTrunk: wantedForm.isTrunk }),
    ...(isNew('vlan') && { vlan: wantedForm.vlan }),
  };
  return writeVlans(device, ports, (currentForm, port) => {
    const before = formOf(port as ShownPort);
    const merged = mergeForm(before, { ...before, ...wantedForm }, currentForm);
    const after = { ...before, ...asWritten(wantedForm) };
    // Earlier tries that may be stored. If the port is a trunk now, none to make it an access port is.
    const mayHold = sentForms.filter(({ isTrunk }) => isTrunk || !currentForm.isTrunk);
    const nextForm = mayHold.reduce<PortForm>(
      (form, otherForm) => mergeForm({ ...before, ...otherForm }, after, form),
      merged,
    );
    return { ...nextForm, ...meant };
  });
};

const DEFAULT_VLAN = 1;

/**
 * Deletes a VLAN. Before that, its ports go back to the default one. Trunks keep it in their lists, except on smart switches,
 * which don't allow a missing VLAN. `ports`: those of the panel.
 */
export const removeVlan = async (device: SwitchTarget, id: number, ports: ShownPort[]) => {
  const { item, fromNimbo, isLoq } = device;
  const isIt = ({ vlanId }: VlanEntry) => Number(vlanId) === id;
  const entries = await readVlanEntries(device);
  // Every switch has at least one.
  if (!entries.length) throw new Error(I18n.t('utils.getVlanListFail'));
  if (!entries.some(isIt)) return;

  /** Through the cloud each port needs a request, so only ports that may be in the VLAN are changed. */
  const mayChange = (port: ShownPort) => {
    const group = groupPorts().find(({ aggregate_port }) => Number(aggregate_port) === groupOf(port));
    const carries = entries.filter((entry) =>
      membersIn(entry).some((name) => name === port.alias || name === group?.alias),
    );
    return carries.some(isIt) && (isLoq || carries.length === 1 || Number(port.vlan) === id);
  };
  await writeVlans(device, fromNimbo ? ports.filter(mayChange) : ports, (currentForm) => {
    const vlan = currentForm.vlan === id ? DEFAULT_VLAN : currentForm.vlan;
    if (!isLoq) return currentForm.vlan === id ? { ...currentForm, vlan } : undefined;
    const named = vlansIn(currentForm.permitted);
    if (currentForm.vlan !== id && !named.includes(id)) return undefined;
    const left = vlansIn([...named.filter((one) => one !== id), vlan]);
    return { isTrunk: left.length > 1, vlan, permitted: numExTora(left) };
  });

  const remove = (ip: string, login: string): Promise<Pick<ServiceResult, 'code'>> =>
    isLoq ? loqDelVlan(ip, login, id) : kestroGetPortCommon(ip, login, 'devConfig.del', 'vlan', { v: `${id}` }, true);
  await changeAtSwitch(
    device,
    () => delVlanRequest(item.serialNumber, id),
    remove,
    async () => !(await readVlanEntries(device)).some(isIt),
  );
};
