import { vlansIn } from '#/services/switch/vlanText';
import type { ScenePortConfReq, SceneVlanDhcpConf } from '../config/SceneCloudConfig';
import { FREE_PORT, isManaged, portsOf, type ScenePort, type SceneSwitch } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';

// Builds the settings of switch ports. Managed switches have access ports; on the others every port carries all VLANs.

/** The part of an item that takes ports. */
export type PortTaker = Pick<SceneBusinessItem, 'keyId' | 'workName' | 'vlan'>;

export const freePort = (device: SceneSwitch, port: ScenePort, description = ''): ScenePortConfReq => {
  const isTrunk = !!port.hasLinkTolvarDev || !isManaged(device);
  return {
    description,
    type: isTrunk ? 'Trunk' : 'Access',
    vlan: 1,
    alias: port.alias,
    port: port.port,
    vlanList: isTrunk ? 'ALL' : '1',
  };
};

export const takenPort = (
  device: SceneSwitch,
  port: ScenePort,
  { workName, vlan }: Pick<PortTaker, 'workName' | 'vlan'>,
): ScenePortConfReq => ({
  ...freePort(device, port, workName),
  vlan: Number(vlan),
  vlanList: isManaged(device) ? vlan : 'ALL',
});

/**
 * Returns the ports to other devices that don't carry all `vlans` yet, with settings that make them carry every VLAN. `ports`:
 * the other port settings that the switch gets. In plug-and-play mode, a switch passes everything on until it gets some; then its
 * free ports have to go on doing so, because an access point may be plugged in there. Other switches pass on only the VLANs that
 * they know, whatever their ports permit. They learn them with their port settings.
 */
export const linkRows = (
  device: SceneSwitch,
  ports: ScenePortConfReq[],
  vlans: Pick<SceneVlanDhcpConf, 'vlanId'>[],
): ScenePortConfReq[] => {
  if (!ports.length && device.loqVlanMode !== '1') return [];
  const known = device.loqVlanList?.map(({ vlanId }) => Number(vlanId));
  const isCarried = (vlan: number, permitted: number[]) => permitted.includes(vlan) && (known?.includes(vlan) ?? true);
  const isLimited = ({ vlanList }: ScenePort) => {
    const permitted = vlansIn(vlanList);
    return !vlans.every(({ vlanId }) => isCarried(vlanId, permitted));
  };
  const isOpen = device.loqVlanMode !== '1' && !isManaged(device);
  return portsOf(device)
    .filter(({ hasLinkTolvarDev, portSelectStatus }) => hasLinkTolvarDev || (isOpen && portSelectStatus === FREE_PORT))
    .filter((port) => isLimited(port) && !ports.some((row) => row.port === port.port))
    .map((port): ScenePortConfReq => ({ ...freePort(device, port, port.description), vlan: Number(port.vlan) || 1 }));
};
