import { checkTolvarPorductByOui } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { lanNumber } from '#/model/scene/config/lanNumbers';
import { gatewayOf } from '#/model/settings/deviceConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getVuPortInfo } from '#/services/cloud/gateway';
import { getSmartSceneVuPortVlan } from '#/services/cloud/smartScene';
import { dataOf, type Host, type Sid } from '#/services/device/deviceCommand';
import { kestroVuPortInfo, readPortMacs, readPortVlans } from '#/services/device/ports';

/** A port of a gateway. `vlan`: that of the wired network on it. `isLinked`: one of our devices is connected to it. */
type GatewayPort = { name: string; isWan: boolean; vlan?: number; isLinked: boolean };

/** A LAN port that is in use. */
export type UsedPort = Omit<GatewayPort, 'isWan'>;

const UNTAGGED = '-1';

/** A VLAN, with a mark for each port of the panel. */
type VlanRow = { vlan: string | number; port: (string | number)[] };

const vlanAt = (table: VlanRow[], position: number) => {
  const vlan = Number(table.find(({ port }) => `${port[position]}` === UNTAGGED)?.vlan);
  return vlan && !isDefaultVlan(vlan) ? vlan : undefined;
};

/**
 * Reads the gateway's ports through the cloud. Says of each port whether it is for the Internet and whether one of our
 * devices is connected to it, and of a LAN port in which VLAN it is.
 */
export const readPortsInCloud = async (network: NetworkRecord): Promise<GatewayPort[]> => {
  const { sn = '' } = gatewayOf(network);
  const [{ portList = [] }, { data = [] }] = await Promise.all([
    atCloud(network, () => getVuPortInfo(sn)),
    atCloud(network, () => getSmartSceneVuPortVlan(sn)),
  ]);
  return portList.map(({ type, port, linkManagerDevice }) => {
    const isWan = type === 'WAN';
    const position = lanNumber(port);
    return {
      name: `LAN${position}`,
      isWan,
      isLinked: linkManagerDevice,
      vlan: isWan ? undefined : vlanAt(data, position),
    };
  });
};

export const readPortsOnSite = async (host: Host, sid: Sid): Promise<GatewayPort[]> => {
  const { List = [] } = await dataOf(kestroVuPortInfo(host, sid));
  const { list: rows = [] } = await dataOf(readPortVlans(host, sid));
  const { list: macs = [] } = await dataOf(readPortMacs(host, sid));
  const table = rows.map(({ vlanid: vlan, port }) => ({ vlan, port }));
  return List.map(({ name, portId = 1 }) => ({
    name: `LAN${lanNumber(portId)}`,
    isWan: !name.includes('LAN'),
    isLinked: macs.some(({ port, mac }) => port === `${portId}` && checkTolvarPorductByOui(mac)),
    vlan: vlanAt(table, lanNumber(portId)),
  }));
};

/**
 * Returns the ports in use that would become Internet lines. A gateway that needs more lines than it has WAN ports
 * takes its last LAN ports.
 */
export const usedByLines = (ports: GatewayPort[], lines: number): UsedPort[] => {
  const lanPorts = ports.filter(({ isWan }) => !isWan);
  const wanPortCount = ports.length - lanPorts.length;
  const neededPortCount = Math.max(0, lines - wanPortCount);
  return lanPorts
    .slice(lanPorts.length - neededPortCount)
    .filter(({ vlan, isLinked }) => vlan || isLinked)
    .map(({ isWan: _, ...port }) => port);
};

/**
 * Returns what is lost with these ports, for the user to agree to. `nameOf`: returns the name of the network in a VLAN.
 */
export const lossesOf = (ports: UsedPort[], nameOf = (vlan: number) => `VLAN ${vlan}`): string[] =>
  ports.map(({ name: port, vlan }) =>
    vlan ? I18n.t('createNet.portTaken', { port, name: nameOf(vlan) }) : I18n.t('createNet.portLinked', { port }),
  );
