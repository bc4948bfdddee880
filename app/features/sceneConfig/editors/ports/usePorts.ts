import { useState } from 'react';
import { clearLoqPortSelectStatus } from '#/model/scene/config/portMarks';
import type { SelectedDevice } from '#/model/scene/config/SceneWorkConfig';
import { type Candidate, isSupported } from '../../wizard/devices/choice';
import { choiceOf, type PortChoice, type PortMarks } from './portChoice';

type Carrier = { keyId: number; devSelected: SelectedDevice[] };

/**
 * The devices and ports that carry an item, while they are chosen. The marks of the other items go along. Where there is
 * only one `candidates` device, it is chosen already.
 */
export const usePorts = ({ keyId, devSelected }: Carrier, given: Partial<PortMarks>, candidates: Candidate[] = []) => {
  const [marks, setMarks] = useState<PortMarks>({
    loqDevList: given.loqDevList ?? [],
    vuPortSelected: given.vuPortSelected ?? [],
    lanPortIdList: given.lanPortIdList ?? [],
  });
  const [devices, setDevices] = useState<SelectedDevice[]>(() => {
    const isSettled = devSelected.length || candidates.length !== 1;
    return isSettled ? devSelected : candidates.filter(isSupported);
  });
  const isSelected = ({ serialNumber }: SelectedDevice) => devices.some((one) => one.serialNumber === serialNumber);
  const switches = marks.loqDevList.filter(isSelected);
  const choice = choiceOf({ ...marks, loqDevList: switches, itemKeyId: keyId });
  const isOnSwitches = !!marks.loqDevList.length;
  return {
    marks,
    setMarks,
    choice,
    /** Whether there are ports to choose from. */
    canChoose: isOnSwitches ? !!switches.length : !!devices.length,
    hasPort: (!isOnSwitches || !!switches.length) && !!choice.hasSelectOnePort,
    /** The chosen devices, switches with their ports as they are now. */
    devSelected: devices.map((one) => switches.find(({ serialNumber }) => serialNumber === one.serialNumber) ?? one),
    /** On devices that are chosen no longer the item loses its ports. */
    select: (next: SelectedDevice[]) => {
      const dropped = devices
        .map(({ serialNumber }) => serialNumber)
        .filter((serialNumber) => !next.some((one) => one.serialNumber === serialNumber));
      setDevices(next);
      setMarks((now) => ({ ...now, loqDevList: clearLoqPortSelectStatus(now.loqDevList, dropped, keyId) }));
    },
    take: ({ loqDevList, vuPortSelected, lanPortIdList }: PortChoice) =>
      setMarks((now) => ({
        loqDevList: now.loqDevList.map(
          (one) => loqDevList.find(({ serialNumber }) => serialNumber === one.serialNumber) ?? one,
        ),
        vuPortSelected,
        lanPortIdList,
      })),
  };
};

export type ItemPorts = ReturnType<typeof usePorts>;
