import { useState } from 'react';
import { clearLoqPortSelectStatus, clearVirtualLinkedStatus } from '#/model/scene/config/portMarks';
import type { SelectedDevice } from '#/model/scene/config/SceneWorkConfig';
import { markVirtualLinkedStatus } from '#/model/scene/smart/switchPanels';
import type { VirtualDevice } from '#/services/cloud/topology';
import { type Candidate, isSupported } from '../../wizard/devices/choice';
import { choiceOf, type PortChoice, type PortMarks } from './portChoice';

type Carrier = { keyId: number; devSelected: SelectedDevice[]; virtualDevSelected?: VirtualDevice[] };

/**
 * Keeps the devices and ports of an item while the user chooses them, together with the ports of other items. If there is only
 * one device in `candidates`, it is chosen at first.
 */
export const usePorts = (carrier: Carrier, given: Partial<PortMarks>, candidates: Candidate[] = []) => {
  const { keyId, devSelected } = carrier;
  const [marks, setMarks] = useState<PortMarks>({
    loqDevList: given.loqDevList ?? [],
    vuPortSelected: given.vuPortSelected ?? [],
    lanPortIdList: given.lanPortIdList ?? [],
  });
  const [devices, setDevices] = useState<SelectedDevice[]>(() => {
    const isSettled = devSelected.length || candidates.length !== 1;
    return isSettled ? devSelected : candidates.filter(isSupported);
  });
  const [virtuals, setVirtuals] = useState(carrier.virtualDevSelected ?? []);
  const isSelected = ({ serialNumber }: SelectedDevice) =>
    devices.some((device) => device.serialNumber === serialNumber);
  const switches = marks.loqDevList.filter(isSelected);
  const choice = choiceOf({ ...marks, loqDevList: switches, itemKeyId: keyId, virtualDevSelected: virtuals });
  const isOnSwitches = !!marks.loqDevList.length;
  return {
    marks,
    setMarks,
    choice,
    /** Whether there are ports to choose from. */
    canChoose: isOnSwitches ? !!switches.length : !!devices.length,
    hasPort: !!choice.hasSelectOnePort,
    /** The chosen devices. Switches have their present ports. */
    devSelected: devices.map(
      (device) => switches.find(({ serialNumber }) => serialNumber === device.serialNumber) ?? device,
    ),
    /** The chosen unmanaged devices, with their ports. */
    virtualDevSelected: virtuals,
    /** Chooses devices. The item loses its ports on devices that are no longer chosen. */
    select: (nextDevices: SelectedDevice[], nextVirtuals: VirtualDevice[] = []) => {
      const dropped = devices
        .map(({ serialNumber }) => serialNumber)
        .filter((serialNumber) => !nextDevices.some((device) => device.serialNumber === serialNumber));
      const removedDevices = virtuals.filter(({ nodeSn }) => !nextVirtuals.some((device) => device.nodeSn === nodeSn));
      setDevices(nextDevices);
      setVirtuals(nextVirtuals);
      setMarks((current) => {
        const left = clearVirtualLinkedStatus(current.loqDevList, current.vuPortSelected, removedDevices);
        const clearedSwitches = clearLoqPortSelectStatus(left.swList, dropped, keyId);
        const { swDevList, vuPorts } = markVirtualLinkedStatus(
          clearedSwitches,
          left.vuPortSelected,
          nextVirtuals,
          keyId,
        );
        return { ...current, loqDevList: swDevList, vuPortSelected: vuPorts };
      });
    },
    take: ({ loqDevList, vuPortSelected, lanPortIdList, virtualDevSelected = [] }: PortChoice) => {
      setVirtuals(virtualDevSelected);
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
