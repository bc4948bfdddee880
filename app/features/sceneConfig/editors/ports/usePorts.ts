import { useRef, useState } from 'react';
import {
  clearLoqPortSelectStatus,
  clearVirtualLinkedStatus,
  clearVuPortSelectStatus,
} from '#/model/scene/config/portMarks';
import type { SelectedDevice } from '#/model/scene/config/SceneWorkConfig';
import { markVirtualLinkedStatus } from '#/model/scene/smart/switchPanels';
import type { VirtualDevice } from '#/services/cloud/topology';
import { type Candidate, isSupported } from '../../wizard/devices/choice';
import { choiceOf, countLanPorts, type PortChoice, type PortMarks } from './portChoice';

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
  const isIn = (list: SelectedDevice[], { serialNumber }: SelectedDevice) =>
    list.some((device) => device.serialNumber === serialNumber);
  const switches = marks.loqDevList.filter((device) => isIn(devices, device));
  /** The user can choose only devices that are online. The others keep their ports. */
  const isFixed = (device: SelectedDevice) => !isIn([...marks.loqDevList, ...candidates], device);
  const choice = choiceOf({ ...marks, loqDevList: switches, itemKeyId: keyId, virtualDevSelected: unmanagedDevices });
  const usesSwitches = marks.loqDevList.length > 0;
  // The user may choose a port of the gateway that he has just taken back.
  const hadLanPorts = useRef(false);
  hadLanPorts.current ||= countLanPorts(choice) > 0;
  return {
    marks,
    setMarks,
    choice,
    /** Whether there are ports to choose from. */
    canChoose: hadLanPorts.current || (usesSwitches ? !!switches.length : !!devices.length),
    hasPort: !!choice.hasSelectOnePort,
    /** Whether it has ports on switches that are offline. Only gateways have `vuPorts`. */
    hasHiddenPorts: devSelected.some((device) => !device.vuPorts && isFixed(device)),
    /** The chosen devices. Switches have their current ports. */
    devSelected: devices.map(
      (device) => switches.find(({ serialNumber }) => serialNumber === device.serialNumber) ?? device,
    ),
    /** The chosen unmanaged devices, with their ports. */
    virtualDevSelected: unmanagedDevices,
    /** Sets the chosen devices. The item loses its ports on those that are no longer chosen. */
    setDevices: (chosenDevices: SelectedDevice[], newUnmanagedDevices: VirtualDevice[] = []) => {
      const newDevices = [...devices.filter(isFixed), ...chosenDevices];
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
        const hasLostGateway = removedSerials.some((serialNumber) => !isIn(loqDevList, { serialNumber }));
        const lanMarks = hasLostGateway
          ? clearVuPortSelectStatus(cleared.vuPortSelected, keyId)
          : cleared.vuPortSelected;
        const marked = markVirtualLinkedStatus(clearedSwitches, lanMarks, newUnmanagedDevices, keyId);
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
