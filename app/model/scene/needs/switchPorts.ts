import { vlansIn } from '#/services/switch/vlanText';
import type { ScenePortConfReq, SceneVlanDhcpConf } from '../config/SceneCloudConfig';
import { FREE, isManaged, portsOf, type ScenePort, type SceneSwitch } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';

// What is written to the ports of switches. Managed ones have access ports; on the others every port carries all VLANs.

/** The part of an item that takes ports. */
export type PortTaker = Pick<SceneBusinessItem, 'keyId' | 'workName' | 'vlan'>;

export const freePort = (one: SceneSwitch, port: ScenePort, description = ''): ScenePortConfReq => {
  const isTrunk = !!port.hasLinkTolvarDev || !isManaged(one);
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
  one: SceneSwitch,
  port: ScenePort,
  { workName, vlan }: Pick<PortTaker, 'workName' | 'vlan'>,
): ScenePortConfReq => ({
  ...freePort(one, port, workName),
  vlan: Number(vlan),
  vlanList: isManaged(one) ? vlan : 'ALL',
});

/**
 * The ports to other devices that don't carry these VLANs yet: from then on they carry all, and keep their own. `ports`: what
 * else the switch gets; one in plug and play passes everything on until it gets some, and then its free ports go on doing so:
 * an access point may come to them. Another passes on only VLANs that it has, whatever its ports permit, and gets them with
 * its ports.
 */
export const linkRows = (
  one: SceneSwitch,
  ports: ScenePortConfReq[],
  vlans: Pick<SceneVlanDhcpConf, 'vlanId'>[],
): ScenePortConfReq[] => {
  if (!ports.length && one.loqVlanMode !== '1') return [];
  const known = one.loqVlanList?.map(({ vlanId }) => Number(vlanId));
  const isCarried = (vlan: number, permitted: number[]) => permitted.includes(vlan) && (known?.includes(vlan) ?? true);
  const isLimited = ({ vlanList }: ScenePort) => {
    const permitted = vlansIn(vlanList);
    return !vlans.every(({ vlanId }) => isCarried(vlanId, permitted));
  };
  const isOpen = one.loqVlanMode !== '1' && !isManaged(one);
  return portsOf(one)
    .filter(({ hasLinkTolvarDev, portSelectStatus }) => hasLinkTolvarDev || (isOpen && portSelectStatus === FREE))
    .filter((port) => isLimited(port) && !ports.some((row) => row.port === port.port))
    .map((port) => ({ ...freePort(one, port, port.description), vlan: Number(port.vlan) || 1 }));
};
