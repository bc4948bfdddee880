import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { setSceneConfig } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import { allSceneList } from '../sceneTables';
import { getOtherSwPortConfReqs, updateGwConfig, updateGwIptv, updateSwApplication, updateSwConfig } from './pushRows';
import type { SceneDeviceConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE, markOf, portsOf, type SceneSwitch, withPorts } from './SceneSwitch';
import type { IptvItem, SceneApplicationItem, SceneBusinessItem, SceneWorkConfig } from './SceneWorkConfig';
import { INNER_VLAN } from './sceneDefaults';

/** The mark of television on a gateway's port. */
export const IPTV_MARK = 2;

/** A VLAN of the gateway, with a mark for each LAN port: "-1" untagged, "1" tagged, "0" no member. */
export type GatewayVlan = { vlan: number | string; port: string[] };

export type SceneToPush = Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList' | 'applicationList'> & {
  gatewaySn: string;
  switches: SceneSwitch[];
  /** Which item has each LAN port of the gateway. Empty where a router divides no ports. */
  vuPortSelected: number[];
  /** What the gateway's ports carry now. */
  gatewayVlans: GatewayVlan[];
  /** The network's VLANs as they were read, and which of them were the scene's own then. The others stay. */
  networkVlans: SceneVlanDhcpConf[];
  vlansBefore: number[];
};

const inUse = <T extends { enable: boolean; isOpen: boolean }>(items: T[]) =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

const isDefault = (vlan: number | string) => [1, INNER_VLAN].includes(Number(vlan));

const vlansOf = ({ wirelessList, lineNetList, applicationList }: SceneToPush): number[] => {
  const items = inUse<SceneBusinessItem | SceneApplicationItem>([...wirelessList, ...lineNetList, ...applicationList]);
  const vlans = items.flatMap((item) => ('vlan' in item ? [Number(item.vlan)] : []));
  return [...new Set(vlans)].filter((vlan) => !isDefault(vlan));
};

type PortTaker = SceneBusinessItem | IptvItem;

const gatewayTable = (scene: SceneToPush, taken: PortTaker[]): GatewayVlan[] => {
  const { vuPortSelected, gatewayVlans, vlansBefore } = scene;
  const used = vlansOf(scene);
  const isGone = (vlan: number) => vlansBefore.includes(vlan) && !used.includes(vlan);
  const known = new Map(gatewayVlans.map(({ vlan, port }) => [Number(vlan), port]));
  const ownerOf = (mark: number) =>
    taken.find((item) => mark === (item.key === 'iptv' ? IPTV_MARK : markOf(item)))?.vlan;
  /** The scene gave it to something that has it no longer. */
  const wasTaken = (place: number) => vlansBefore.some((vlan) => known.get(vlan)?.[place] === '-1');
  const markIn = (vlan: number, place: number): string => {
    const owner = ownerOf(vuPortSelected[place] ?? FREE);
    if (owner !== undefined) return `${vlan}` === owner ? '-1' : '0';
    const now = known.get(vlan)?.[place];
    if (now !== undefined && !wasTaken(place)) return now;
    return isDefault(vlan) ? '-1' : '1';
  };
  return [...new Set([...known.keys(), ...used])]
    .filter((vlan) => !isGone(vlan))
    .map((vlan) => ({ vlan, port: vuPortSelected.map((_, place) => markIn(vlan, place)) }));
};

const gatewayRow = (scene: SceneToPush): SceneDeviceConfig => {
  const { wirelessList, lineNetList, applicationList, networkVlans, vlansBefore } = scene;
  let rows: SceneDeviceConfig[] = [{ sn: scene.gatewaySn, vlanDhcpConfReqs: [], kivSingleLanVlan: [] }];
  for (const item of inUse([...wirelessList, ...lineNetList])) rows = updateGwConfig(item.workType, item, rows);
  const taken: PortTaker[] = inUse(lineNetList);
  for (const item of inUse(applicationList)) {
    if (item.key !== 'iptv') continue;
    rows = updateGwIptv(item, rows);
    taken.push(item);
  }
  const [row] = rows as [SceneDeviceConfig];
  const flow = applicationList.find((item) => item.key === 'flowCtrl');
  if (flow?.enable) {
    const { totalUp, totalDown } = flow.flowCfg;
    row.gwAuthFlowPolicyReq = [
      { enable: flow.isOpen, upwidth: Number(totalUp) * 1000, downwidth: Number(totalDown) * 1000 },
    ];
  }
  const sent = row.vlanDhcpConfReqs ?? [];
  const isOther = ({ vlanId }: SceneVlanDhcpConf) =>
    !isDefault(vlanId) && !vlansBefore.includes(vlanId) && !sent.some((one) => one.vlanId === vlanId);
  row.vlanDhcpConfReqs = [...sent, ...networkVlans.filter(isOther)];
  if (scene.vuPortSelected.length) row.vuVlanPorts = gatewayTable(scene, taken);
  return row;
};

/** Stands on a port that the customer uses for something of his own. */
const FOREIGN = 1;

const switchRows = (scene: SceneToPush): SceneDeviceConfig[] => {
  const own = new Set([1, ...vlansOf(scene), ...scene.vlansBefore]);
  const switches = scene.switches.map((one) =>
    withPorts(one, (port) => {
      const isFree = (port.portSelectStatus ?? FREE) < 0;
      return isFree && port.vlan && !own.has(Number(port.vlan)) ? { ...port, portSelectStatus: FOREIGN } : port;
    }),
  );
  const withRecords = <T extends PortTaker>(item: T): T => ({
    ...item,
    devSelected: item.devSelected.flatMap(({ serialNumber }) =>
      switches.filter((one) => one.serialNumber === serialNumber),
    ),
  });
  let rows: SceneDeviceConfig[] = switches.map((one) => ({
    sn: one.serialNumber,
    // Ports that lost their item go back to the default network.
    swPortConfReqs: portsOf(one).length ? getOtherSwPortConfReqs(one, true) : [],
  }));
  for (const item of inUse(scene.lineNetList)) rows = updateSwConfig('lineNet', withRecords(item), rows);
  for (const item of scene.applicationList.filter(({ enable }) => enable)) {
    rows = updateSwApplication(item.key === 'iptv' ? withRecords(item) : item, rows);
  }
  return rows;
};

/** What the cloud is to give to the gateway and to each switch. */
export const buildScenePush = (scene: SceneToPush): SceneDeviceConfig[] => [gatewayRow(scene), ...switchRows(scene)];

/** Has the cloud set the network up. `confPredictSecond`: how long it expects that to take. */
export const pushScene = (
  network: NetworkRecord,
  sceneKey: string,
  opsid: number,
  scene: SceneToPush,
): Promise<CloudResult<{ confPredictSecond?: number }>> => {
  const type = allSceneList.find(({ key }) => key === sceneKey)?.nimboKey ?? 'COMMON';
  return callInTenant(network, () => setSceneConfig(network.nimboGroupId, type, `${opsid}`, buildScenePush(scene)));
};
