import { askTwice, ensureSuccess } from '#/core/changes/ensureSuccess';
import { checkTolvarPorductByOui } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { askByRelay } from '#/model/cloud/relay';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { devCommands } from '#/services/cloud/devCommands';
import { getVuPortInfo } from '#/services/cloud/gateway';
import { getSmartSceneSwPortVlan } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import type { VirtualDevice } from '#/services/cloud/topology';
import { kestroGetVuMacList } from '#/services/device/ports';
import { isDefaultVlan } from './cloudVlans';
import { activeItemsOf, IPTV_MARK, type SceneView } from './SceneChange';
import type { SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE_PORT, portMarkOf, portsOf, type ScenePort, type SceneSwitch, withPorts } from './SceneSwitch';
import type { IptvItem } from './SceneWorkConfig';

// Marks which item of a scene has taken a port, and to which ports our devices are connected.

/**
 * Returns a switch with marks on the ports to our devices, or undefined if the cloud doesn't tell what is connected.
 */
const readLinks = async <S extends SceneSwitch>(device: S, network: NetworkRecord): Promise<S | undefined> => {
  const reply = await callInTenant(network, () => getSmartSceneSwPortVlan(network.nimboGroupId, device.serialNumber));
  if (!reply.success || !reply.data?.length) return undefined;
  const rows = new Map(reply.data.map((row) => [Number(row.port), row]));
  return withPorts(device, (port): ScenePort => {
    const row = rows.get(port.port);
    if (!row) return port;
    const { isAutoRecognition, isUplink } = row;
    return { ...port, isAutoRecognition, hasLinkTolvarDev: isAutoRecognition || isUplink };
  });
};

/**
 * Marks the ports to which our devices are connected. Returns an empty list unless the cloud tells this of every
 * switch: a connected port would seem free, and changing it would cut off what lies behind it.
 */
export const checkLoqSta = async <S extends SceneSwitch>(switches: S[], network: NetworkRecord): Promise<S[]> => {
  const markedSwitches = await Promise.all(switches.map((device) => readLinks(device, network)));
  return markedSwitches.every((device) => device !== undefined) ? markedSwitches : [];
};

/** Marks ports that have no item of their own: the cables in a Wi-Fi's VLAN. */
const UNLISTED_KEY_BASE = 10_000;

/** Returns for each LAN port of the gateway the mark of the item that has it. The ports' VLANs tell that. */
export const lanPortMarksOf = (
  { lineNetList, applicationList }: Pick<SceneView, 'lineNetList' | 'applicationList'>,
  vlans: SceneVlanDhcpConf[],
  portCount: number,
): number[] => {
  const wiredNetworks = activeItemsOf(lineNetList);
  const television = applicationList.find((item): item is IptvItem => item.key === 'iptv' && item.enable);
  return Array.from({ length: portCount }, (_, position) => {
    const isInVlan = ({ vlanId, vuVlanPortList }: SceneVlanDhcpConf) =>
      !isDefaultVlan(vlanId) && `${vuVlanPortList?.[0]?.port[position]}` === '-1';
    const vlanId = vlans.find(isInVlan)?.vlanId;
    if (!vlanId) return FREE_PORT;
    if (television?.vlan === `${vlanId}`) return IPTV_MARK;
    const wiredNetwork = wiredNetworks.find(({ vlan }) => vlan === `${vlanId}`);
    return portMarkOf(wiredNetwork ?? { keyId: UNLISTED_KEY_BASE + vlanId });
  });
};

/** Marks each port of the switches with the item of the scene that has it: a wired network, or television. */
export const markSwitches = <S extends SceneSwitch>(
  switches: S[],
  { lineNetList, applicationList }: Pick<SceneView, 'lineNetList' | 'applicationList'>,
): S[] => {
  const televisions = activeItemsOf(applicationList).filter((item): item is IptvItem => item.key === 'iptv');
  const items = [...activeItemsOf(lineNetList), ...televisions];
  const hasPort = ({ devSelected }: Pick<IptvItem, 'devSelected'>, switchSn: string, port: number) =>
    devSelected.some(
      ({ serialNumber, selectPortList }) => serialNumber === switchSn && selectPortList?.map(Number).includes(port),
    );
  return switches.map((panel) =>
    withPorts(panel, (port): ScenePort => {
      const owner = items.find((item) => hasPort(item, panel.serialNumber, port.port));
      return owner ? { ...port, portSelectStatus: portMarkOf(owner) } : port;
    }),
  );
};

/** Frees the ports that an item has on these switches. */
export const clearLoqPortSelectStatus = <S extends SceneSwitch>(
  switches: S[] = [],
  serials: string[] = [],
  keyId: number,
): S[] =>
  switches.map((device) =>
    serials.includes(device.serialNumber)
      ? withPorts(
          device,
          (port): ScenePort =>
            port.portSelectStatus === portMarkOf({ keyId }) ? { ...port, portSelectStatus: FREE_PORT } : port,
        )
      : device,
  );

/** Frees the ports that an item has on the gateway. */
export const clearVuPortSelectStatus = (marks: number[], keyId: number): number[] =>
  marks.map((mark) => (mark === portMarkOf({ keyId }) ? FREE_PORT : mark));

export const isGateway = (productType?: string) => productType === 'VUX' || productType === 'ZOQ';

/**
 * Marks as free the ports of the switches and of the gateway to which the removed devices were connected.
 * `removedDevices`: devices that the system doesn't manage, such as a television, which the user had entered by hand.
 * `vuPortSelected`: the marks of the gateway's LAN ports.
 */
export const clearVirtualLinkedStatus = <S extends SceneSwitch>(
  switches: S[],
  vuPortSelected: number[],
  removedDevices: VirtualDevice[],
): { swList: S[]; vuPortSelected: number[] } => {
  const isFreedAt = (device: S, order: number) =>
    removedDevices.some(
      ({ parentSn, parentPortId }) => parentSn === device.serialNumber && Number(parentPortId) === order,
    );
  const freedLanPorts = removedDevices
    .filter(({ parentProductType }) => isGateway(parentProductType))
    .map(({ parentPortId }) => Number(parentPortId) - 1);
  return {
    swList: switches.map((device) =>
      portsOf(device).some(({ order }) => isFreedAt(device, order))
        ? withPorts(
            device,
            (port): ScenePort => (isFreedAt(device, port.order) ? { ...port, portSelectStatus: FREE_PORT } : port),
          )
        : device,
    ),
    vuPortSelected: vuPortSelected.map((mark, position) =>
      mark !== 0 && freedLanPorts.includes(position) ? FREE_PORT : mark,
    ),
  };
};

type MacTable = { list?: { port: string; mac: string }[] };

/** Reads the MAC addresses that the gateway sees at each port. */
const readMacs = async (network: NetworkRecord, fromNimbo: boolean): Promise<MacTable> => {
  if (!fromNimbo) return (await ensureSuccess(kestroGetVuMacList(network.kestroUserToken))).data;
  const [answer] = await askByRelay(network, gatewaySnOf(network), [devCommands.getVuMacList]);
  if (!answer?.rsp) throw new Error(I18n.t('sceneConfig.notCommandReturned'));
  return answer.rsp;
};

/**
 * Returns a mark for each LAN port of the gateway: 1 if a device of the network is connected to it, such as a switch,
 * else 0. `vuPortSelected`: has an entry for each port. `portInfo`: the ports that the cloud has reported. If there are
 * any, the cloud also knows what is connected; else the gateway is asked, and devices of our own brand count. Throws if
 * the ports can't be read: all would seem free.
 */
export const initVuPortLinked = async (
  network: NetworkRecord,
  fromNimbo = true,
  vuPortSelected: number[] = [],
  portInfo: object[] = [],
): Promise<number[]> => {
  // In answers, ports count from 1.
  const marksFor = (linkedPorts: number[]) =>
    vuPortSelected.map((_, position) => (linkedPorts.includes(position + 1) ? 1 : 0));
  if (portInfo.length) {
    const sn = gatewaySnOf(network);
    const { portList } = await askTwice(() => atCloud(network, () => getVuPortInfo(sn)));
    const linkedPorts = demandList(portList).filter(
      ({ type, linkManagerDevice }) => type === 'LAN' && linkManagerDevice,
    );
    return marksFor(linkedPorts.map(({ port }) => Number(port)));
  }
  const { list: macs = [] } = await readMacs(network, fromNimbo);
  const ownMacs = macs.filter(({ mac }) => checkTolvarPorductByOui(mac));
  return marksFor(ownMacs.map(({ port }) => Number(port)));
};
