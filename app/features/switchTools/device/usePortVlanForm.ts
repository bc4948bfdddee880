import { useState } from 'react';
import type { Routes } from '#/core/navigation';
import type { ShownPort } from '#/model/switch/panelRows';
import { changesOf, faultOfPermitted, formOf, proposedVlans } from '#/model/switch/portForm';
import type { VlanForm } from '#/model/switch/portVlans';
import { faultOfCount, faultOfVlan } from '#/model/switch/vlans';

/**
 * Keeps the ports that the user has chosen, and one form for the VLANs of them all. Also returns what is wrong with the
 * form. `vlans`: those that the switch has. `vlanItem`: the VLAN that the form proposes; without it, the one that the
 * chosen port has. `isFep`: the switch is a managed one.
 */
export const usePortVlanForm = ({ isFep, vlanItem }: Routes['DevDetailInfoSetVlanListMore'], vlans: number[]) => {
  const [chosenPorts, setChosenPorts] = useState<ShownPort[]>([]);
  const [form, setForm] = useState<VlanForm>({ isTrunk: false, vlan: 1, permitted: '' });
  const [typedVlan, setTypedVlan] = useState(vlanItem ? `${vlanItem.vlanId}` : '');

  /** Chooses these ports, and shows the settings of `shownPort` in the form: the last one, if none is given. */
  const choose = (ports: ShownPort[], shownPort = ports.at(-1)) => {
    setChosenPorts(ports);
    if (!shownPort) return;
    const portForm = formOf(shownPort);
    setForm({ ...portForm, permitted: portForm.isTrunk ? proposedVlans(portForm, vlans, isFep) : portForm.permitted });
    if (!vlanItem) setTypedVlan(`${portForm.vlan}`);
  };

  const [firstPort] = chosenPorts;
  const before = firstPort && formOf(firstPort);
  /** Sets in the form whether the ports are trunks, which carry several VLANs, or access ports, which carry one. */
  const setTrunk = (isTrunk: boolean) => {
    const permitted = isTrunk && before ? proposedVlans({ ...before, ...form }, vlans, isFep) : form.permitted;
    setForm({ ...form, isTrunk, permitted });
  };

  const wantedForm = { ...form, vlan: Number(typedVlan) };
  const isNewVlan = !vlans.includes(wantedForm.vlan);
  const permittedFault =
    before && form.isTrunk
      ? faultOfPermitted({ ...before, ...wantedForm }, before, [...vlans, wantedForm.vlan], isFep)
      : undefined;
  const hasOtherVlans = (port: ShownPort) => changesOf(formOf(port), { ...formOf(port), ...wantedForm }).vlan;
  return {
    chosenPorts,
    choose,
    wantedForm,
    typedVlan,
    setTypedVlan,
    setTrunk,
    setPermitted: (permitted: string) => setForm({ ...form, permitted }),
    isNewVlan,
    vlanFault: faultOfVlan(typedVlan) || (isNewVlan ? faultOfCount(vlans, isFep) : ''),
    permittedFault,
    isChanged: chosenPorts.some(hasOtherVlans),
  };
};
