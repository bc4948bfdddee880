import {
  renewPorts,
  reportSwitchChange,
  type SwitchChange,
  type SwitchScreenParams,
  tellIfUnreachable,
} from '#/components/switch/switchPage';
import { AlreadyTold } from '#/core/changes/AlreadyTold';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import { guardsToRestore } from '#/model/switch/loopGuard';
import type { GroupScreenParams } from './routes';

/**
 * Makes a change at the switch, then has the switch's page read what has changed (`kind`). Returns whether the page
 * shows it now. Throws if the change fails. Through the cloud, waits first until the devices have applied earlier
 * changes.
 */
export const changeSwitch = async (
  device: SwitchScreenParams,
  kind: SwitchChange,
  change: () => Promise<void>,
): Promise<boolean> => {
  try {
    // The devices may still be applying a set-up of the whole network, which changes the ports, too.
    await withSceneSettled(device.network, device.fromNimbo, change);
  } catch (error) {
    if (await tellIfUnreachable(device, error, { isSaving: true })) throw new AlreadyTold(error);
    // A part of the change may have been made.
    renewPorts();
    throw error;
  }
  return reportSwitchChange(kind);
};

/**
 * Changes the groups of the switch, in the same way. Loop prevention ends with such a change, and is turned on again.
 * If the change fails, the next try does that: it may find loop prevention off already.
 */
export const changeGroups = async (device: GroupScreenParams, kind: SwitchChange, change: () => Promise<void>) => {
  const { serialNumber } = device.item;
  // After the change before, it may not be on again yet.
  const mustGuard = guardsToRestore.has(serialNumber) || (await device.isEnableLoop?.());
  const isShown = await changeSwitch(device, kind, () => {
    if (mustGuard) guardsToRestore.add(serialNumber);
    return change();
  });
  if (mustGuard) device.antiLoop?.(false, false);
  return isShown;
};
