import { vlansIn } from '#/services/switch/vlanText';
import type { ScenePortConfReq, SceneVlanDhcpConf } from '../config/SceneCloudConfig';
import { FREE_PORT, isManaged, portsOf, type ScenePort, type SceneSwitch } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';

// Builds the settings of switch ports. Managed switches have access ports; on the others every port carries all VLANs.

/** The part of an item that matters for its ports. */
export type PortTaker = Pick<SceneBusinessItem, 'keyId' | 'workName' | 'vlan'>;

/** Returns the settings of a port that no item has. */
export const freePortSettingsFor = (device: SceneSwitch, port: ScenePort, description = ''): ScenePortConfReq => {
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

/** Returns the settings of a port that an item has taken. */
export const takenPortSettingsFor = (
  device: SceneSwitch,
  port: ScenePort,
  { workName, vlan }: Pick<PortTaker, 'workName' | 'vlan'>,
): ScenePortConfReq => ({
  ...freePortSettingsFor(device, port, workName),
  vlan: Number(vlan),
  vlanList: isManaged(device) ? vlan : 'ALL',
});

/**
 * Returns new settings for the ports of a switch that lead to other devices and don't carry all `vlans` yet: they then
 * carry every VLAN. If the switch leaves plug-and-play mode, its free ports get such settings, too. `ports`: the
 * settings that the switch gets anyway. Their ports are left out.
 */
export const linkPortsFor = (
  device: SceneSwitch,
  ports: ScenePortConfReq[],
  vlans: Pick<SceneVlanDhcpConf, 'vlanId'>[],
): ScenePortConfReq[] => {
  const isPlugAndPlay = device.loqVlanMode !== '1';
  // In this mode, a switch passes everything on until it gets port settings.
  if (!ports.length && isPlugAndPlay) return [];
  // The switch's free ports have to go on doing so, because an access point may be plugged in there.
  const includesFreePorts = isPlugAndPlay && !isManaged(device);
  const mustCarryAll = ({ hasLinkTolvarDev, portSelectStatus }: ScenePort) =>
    hasLinkTolvarDev || (includesFreePorts && portSelectStatus === FREE_PORT);
  // Switches pass on only the VLANs that they know, whatever their ports permit. They learn them with their port
  // settings.
  const knownVlans = device.loqVlanList?.map(({ vlanId }) => Number(vlanId));
  const carriesAll = ({ vlanList }: ScenePort) => {
    const permittedVlans = vlansIn(vlanList);
    return vlans.every(({ vlanId }) => permittedVlans.includes(vlanId) && (knownVlans?.includes(vlanId) ?? true));
  };
  return portsOf(device)
    .filter((port) => mustCarryAll(port) && !carriesAll(port) && !ports.some((row) => row.port === port.port))
    .map(
      (port): ScenePortConfReq => ({
        ...freePortSettingsFor(device, port, port.description),
        vlan: Number(port.vlan) || 1,
      }),
    );
};
