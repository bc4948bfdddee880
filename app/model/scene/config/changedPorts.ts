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
import type { ScenePortConfReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE_PORT, portMarkOf, portsOf, type SceneSwitch } from './SceneSwitch';

// Finds the ports that the user has given to another business.

/** Returns the wired network or television that has a port with this mark. */
const businessWithMark = (view: SceneView, mark = FREE_PORT): Business | undefined =>
  mark < 0 ? undefined : wiredNetworksAndTelevisionOf(view).find((business) => portMarkOf(business) === mark);

type IsIn = (vlan: SceneVlanDhcpConf) => boolean;

/** Returns a function that tells whether a LAN port of the gateway, counted from 0, is in a VLAN. */
export const hasLanPort =
  (position: number): IsIn =>
  // The gateway marks the ports in a VLAN with -1.
  ({ vuVlanPortList }) =>
    `${vuVlanPortList?.[0]?.port[position]}` === '-1';

/** Returns a function that tells whether a port of a switch is in a VLAN. */
export const hasSwitchPort =
  ({ serialNumber }: SceneSwitch, port: number): IsIn =>
  ({ swPortList }) =>
    !!swPortList?.some(({ sn, list }) => sn === serialNumber && list?.includes(port));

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

/** Returns the mark of a switch's port in a scene. */
const switchPortMarkOf = ({ loqDevList }: SceneView, { serialNumber }: SceneSwitch, portNumber: number) => {
  const device = loqDevList.find((otherDevice) => otherDevice.serialNumber === serialNumber);
  return device && portsOf(device).find(({ port }) => port === portNumber)?.portSelectStatus;
};

/** Returns the VLAN that a scene gives to a port of a switch, or undefined if the port is free. */
const switchPortVlanOf = (view: SceneView, device: SceneSwitch, portNumber: number) =>
  businessWithMark(view, switchPortMarkOf(view, device, portNumber))?.vlan;

/** Returns the ports of a switch that change their VLAN, with their new settings. */
export const changedPortsOf = (change: SceneChange, device: SceneSwitch): ScenePortConfReq[] => {
  const { before, after, attempts = [] } = change;
  return portsOf(device).flatMap((port) => {
    const business = businessWithMark(after, port.portSelectStatus);
    const isUnchanged = (view: SceneView) => switchPortVlanOf(view, device, port.port) === business?.vlan;
    if ([before, ...attempts].every(isUnchanged)) return [];
    if (business) return takenPortSettingsFor(device, port, business);
    return freePortSettingsFor(device, port, port.description);
  });
};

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
