import { CompareTwoObj } from '#/core/helpers/data';
import { freePortSettingsFor, takenPortSettingsFor } from '../needs/switchPorts';
import {
  type Business,
  IPTV_MARK,
  type SceneChange,
  type SceneView,
  televisionOf,
  wiredNetworksAndTelevisionOf,
} from './SceneChange';
import type { ScenePortConfReq } from './SceneCloudConfig';
import { FREE_PORT, portMarkOf, portsOf, type SceneSwitch } from './SceneSwitch';

// Finds the ports that the user has given to another business.

/** Returns the wired network or television that has a port with this mark. */
const businessWithMark = (view: SceneView, mark = FREE_PORT): Business | undefined =>
  mark < 0 ? undefined : wiredNetworksAndTelevisionOf(view).find((business) => portMarkOf(business) === mark);

/** Returns the VLAN that a scene gives to a LAN port of the gateway, or undefined if the port is free. */
const lanPortVlanOf = (view: SceneView, position: number) => {
  const mark = view.vuPortSelected[position];
  return (mark === IPTV_MARK ? televisionOf(view) : businessWithMark(view, mark))?.vlan;
};

/** Returns the LAN ports of the gateway that change their VLAN. Without `vlan`, they return to the default one. */
export const changedLanPortsOf = ({ before, after }: SceneChange): { position: number; vlan?: string }[] =>
  after.vuPortSelected.flatMap((_, position) => {
    const vlan = lanPortVlanOf(after, position);
    return vlan === lanPortVlanOf(before, position) ? [] : [{ position, vlan }];
  });

/** Returns the VLAN that a scene gives to a port of a switch, or undefined if the port is free. */
const switchPortVlanOf = (view: SceneView, { serialNumber }: SceneSwitch, portNumber: number) => {
  const device = view.loqDevList.find((otherDevice) => otherDevice.serialNumber === serialNumber);
  const port = device && portsOf(device).find(({ port }) => port === portNumber);
  return businessWithMark(view, port?.portSelectStatus)?.vlan;
};

/** Returns the ports of a switch that change their VLAN, with their new settings. */
export const changedPortsOf = (
  { before, after, attempts = [] }: SceneChange,
  device: SceneSwitch,
): ScenePortConfReq[] =>
  portsOf(device).flatMap((port) => {
    const business = businessWithMark(after, port.portSelectStatus);
    const isChanged = [before, ...attempts].some(
      (view) => switchPortVlanOf(view, device, port.port) !== business?.vlan,
    );
    if (!isChanged) return [];
    return business
      ? takenPortSettingsFor(device, port, business)
      : freePortSettingsFor(device, port, port.description);
  });

/** Whether the user has chosen further ports for a VLAN. */
const getsPorts = (change: SceneChange, vlan: string): boolean =>
  change.after.loqDevList.some((device) => changedPortsOf(change, device).some((port) => `${port.vlan}` === vlan)) ||
  changedLanPortsOf(change).some((port) => port.vlan === vlan);

/**
 * Whether the user has left a business as it was. `devSelected` doesn't count: it changes whenever something else gets
 * ports.
 */
export const isUntouched = (change: SceneChange, oldBusiness: Business | undefined, newBusiness: Business): boolean =>
  !!oldBusiness &&
  CompareTwoObj({ ...oldBusiness, devSelected: [] }, { ...newBusiness, devSelected: [] }) &&
  !getsPorts(change, newBusiness.vlan);
