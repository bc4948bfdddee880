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
import { FREE_PORT, portMarkOf, portsOf, type SceneSwitch, TAKEN_PORT } from './SceneSwitch';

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
export const changedLanPortsOf = (change: SceneChange): { position: number; vlan?: string }[] =>
  change.after.vuPortSelected.flatMap((_, position) => {
    const vlan = lanPortVlanOf(change.after, position);
    const oldVlan = lanPortVlanOf(change.before, position);
    return vlan === oldVlan ? [] : [{ position, vlan }];
  });

/** Returns the VLAN that a scene gives to a port of a switch, or undefined if the port is free. */
const switchPortVlanOf = (view: SceneView, { serialNumber }: SceneSwitch, portNumber: number) => {
  const device = view.loqDevList.find((otherDevice) => otherDevice.serialNumber === serialNumber);
  const port = device && portsOf(device).find(({ port }) => port === portNumber);
  return businessWithMark(view, port?.portSelectStatus)?.vlan;
};

/** Returns the ports of a switch that change their VLAN, with their new settings. */
export const changedPortsOf = (
  { before, after }: Omit<SceneChange, 'current'>,
  device: SceneSwitch,
): ScenePortConfReq[] =>
  portsOf(device).flatMap((port) => {
    const business = businessWithMark(after, port.portSelectStatus);
    if (switchPortVlanOf(before, device, port.port) === business?.vlan) return [];
    if (business) return takenPortSettingsFor(device, port, business);
    return port.portSelectStatus === TAKEN_PORT ? [] : freePortSettingsFor(device, port, port.description);
  });
