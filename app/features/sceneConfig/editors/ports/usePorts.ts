import { useState } from 'react';
import { clearLoqPortSelectStatus, clearVirtualLinkedStatus } from '#/model/scene/config/portMarks';
import type { SelectedDevice } from '#/model/scene/config/SceneWorkConfig';
import { markVirtualLinkedStatus } from '#/model/scene/smart/switchPanels';
import type { VirtualDevice } from '#/services/cloud/topology';
import { type Candidate, isSupported } from '../../wizard/devices/choice';
import { choiceOf, type PortChoice, type PortMarks } from './portChoice';

type ItemWithPorts = { keyId: number; devSelected: SelectedDevice[]; virtualDevSelected?: VirtualDevice[] };

/**
 * Keeps which devices and ports a wired network or television has while the user chooses them. `marks` holds all ports,
 * and which network uses each of them. If there is only one device in `candidates`, it is chosen at first.
 */
export const usePorts = (item: ItemWithPorts, initialMarks: Partial<PortMarks>, candidates: Candidate[] = []) => {
  const { keyId, devSelected } = item;
  const [marks, setMarks] = useState<PortMarks>({
    loqDevList: initialMarks.loqDevList ?? [],
    vuPortSelected: initialMarks.vuPortSelected ?? [],
    lanPortIdList: initialMarks.lanPortIdList ?? [],
  });
  const [devices, setDevices] = useState<SelectedDevice[]>(() => {
    const hasOneCandidate = !devSelected.length && candidates.length === 1;
    return hasOneCandidate ? candidates.filter(isSupported) : devSelected;
  });
  const [unmanagedDevices, setUnmanagedDevices] = useState(item.virtualDevSelected ?? []);
  const isSelected = ({ serialNumber }: SelectedDevice) =>
    devices.some((device) => device.serialNumber === serialNumber);
  const switches = marks.loqDevList.filter(isSelected);
  const choice = choiceOf({ ...marks, loqDevList: switches, itemKeyId: keyId, virtualDevSelected: unmanagedDevices });
  const usesSwitches = marks.loqDevList.length > 0;
  return {
    marks,
    setMarks,
    choice,
    /** Whether there are ports to choose from. */
    canChoose: usesSwitches ? !!switches.length : !!devices.length,
    hasPort: !!choice.hasSelectOnePort,
    /** Whether it had ports on switches that are offline. */
    hasHiddenPorts:
      usesSwitches &&
      devSelected.some((device) => marks.loqDevList.every(({ serialNumber }) => serialNumber !== device.serialNumber)),
    /** The chosen devices. Switches have their current ports. */
    devSelected: devices.map(
      (device) => switches.find(({ serialNumber }) => serialNumber === device.serialNumber) ?? device,
    ),
    /** The chosen unmanaged devices, with their ports. */
    virtualDevSelected: unmanagedDevices,
    /** Sets the chosen devices. The item loses its ports on devices that are no longer chosen. */
    setDevices: (newDevices: SelectedDevice[], newUnmanagedDevices: VirtualDevice[] = []) => {
      const removedSerials = devices
        .map(({ serialNumber }) => serialNumber)
        .filter((serialNumber) => !newDevices.some((device) => device.serialNumber === serialNumber));
      const removedUnmanagedDevices = unmanagedDevices.filter(
        ({ nodeSn }) => !newUnmanagedDevices.some((device) => device.nodeSn === nodeSn),
      );
      setDevices(newDevices);
      setUnmanagedDevices(newUnmanagedDevices);
      setMarks((current) => {
        const { loqDevList, vuPortSelected } = current;
        const cleared = clearVirtualLinkedStatus(loqDevList, vuPortSelected, removedUnmanagedDevices);
        const clearedSwitches = clearLoqPortSelectStatus(cleared.swList, removedSerials, keyId);
        const marked = markVirtualLinkedStatus(clearedSwitches, cleared.vuPortSelected, newUnmanagedDevices, keyId);
        return { ...current, loqDevList: marked.swDevList, vuPortSelected: marked.vuPorts };
      });
    },
    /** Sets the chosen ports, as the port selector reports them. */
    setPorts: ({ loqDevList, vuPortSelected, lanPortIdList, virtualDevSelected = [] }: PortChoice) => {
      setUnmanagedDevices(virtualDevSelected);
      setMarks((current) => ({
        loqDevList: current.loqDevList.map(
          (device) => loqDevList.find(({ serialNumber }) => serialNumber === device.serialNumber) ?? device,
        ),
        vuPortSelected,
        lanPortIdList,
      }));
    },
  };
};

export type ItemPorts = ReturnType<typeof usePorts>;
