import { getCommonType } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setNoneGwSceneConfig } from '#/services/cloud/sceneConfig';
import { freePort, linkRows } from '../needs/switchPorts';
import type { SceneView } from './buildScenePush';
import { updateGwConfig, updateSwConfig } from './pushRows';
import { pushAndVerify, sceneTypeOf } from './pushScene';
import type { SceneDeviceConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE_PORT, portsOf, type SceneSwitch, withPorts } from './SceneSwitch';
import type { SceneBusinessItem, SceneWorkConfig } from './SceneWorkConfig';

type Master = Pick<DeviceRecord, 'serialNumber'> & Partial<Pick<DeviceRecord, 'commonType' | 'productType'>>;

type NoneGwScene = Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList'> & {
  /** The network's main device. */
  master?: Master;
  switches: SceneSwitch[];
  /** The earlier attempts of the page that have arrived. */
  tried?: Pick<SceneView, 'loqDevList'>[];
};

/** Without a gateway, another router gives out the addresses. */
const withoutPool = ({ gwDhcpPoolSn: _gw, swDhcpPoolSn: _sw, ...row }: SceneVlanDhcpConf) => ({
  ...row,
  dhcpPoolEnable: false,
});

/** Returns the kind of the main device. Records that were read on site lack `commonType`. */
const kindOf = (master?: Master) => master?.commonType || getCommonType(master?.productType);

/** Whether the network gets its Wi-Fis from this main device. */
export const leadsWifi = (master?: Master) => ['AP', 'AC'].includes(kindOf(master));

const isOn = ({ enable, isOpen }: SceneBusinessItem) => enable && isOpen;

/** Marks a port for which nothing is sent. No item has this mark. */
const UNCHANGED_PORT = 0;

/** Leaves free ports as they are: another user may have put one into a VLAN meanwhile. */
const withoutFree = (device: SceneSwitch) =>
  withPorts(device, (port) =>
    port.portSelectStatus === FREE_PORT ? { ...port, portSelectStatus: UNCHANGED_PORT } : port,
  );

/** Frees the ports that an earlier attempt may have taken and that no business has now. */
const givenBack = (device: SceneSwitch, tried: Pick<SceneView, 'loqDevList'>[]) => {
  const taken = tried
    .flatMap(({ loqDevList }) => loqDevList.filter(({ serialNumber }) => serialNumber === device.serialNumber))
    .flatMap(portsOf)
    .flatMap(({ port, portSelectStatus = FREE_PORT }) => (portSelectStatus === FREE_PORT ? [] : port));
  return portsOf(device)
    .filter(({ port, portSelectStatus }) => portSelectStatus === UNCHANGED_PORT && taken.includes(port))
    .map((port) => freePort(device, port, port.description));
};

/** Returns the settings for the main device and the switches of a network without a gateway. */
export const buildNoneGwPush = ({
  wirelessList,
  lineNetList,
  master,
  tried = [],
  ...scene
}: NoneGwScene): SceneDeviceConfig[] => {
  const switches = scene.switches.map(withoutFree);
  const sn = master?.serialNumber;
  let masters: SceneDeviceConfig[] = sn ? [{ sn, isMaster: true, ssidReqs: [], vlanDhcpConfReqs: [] }] : [];
  const hasWifi = leadsWifi(master);
  for (const item of hasWifi ? wirelessList.filter(isOn) : []) masters = updateGwConfig('wireless', item, masters);
  let rows: SceneDeviceConfig[] = switches
    .filter(({ serialNumber }) => serialNumber !== sn)
    .map(({ serialNumber }) => ({ sn: serialNumber, isMaster: false, swPortConfReqs: [], vlanDhcpConfReqs: [] }));
  for (const item of switches.length ? lineNetList.filter(isOn) : []) {
    const chosen = item.devSelected.map(({ serialNumber }) => serialNumber);
    const full = { ...item, devSelected: switches.filter(({ serialNumber }) => chosen.includes(serialNumber)) };
    rows = updateSwConfig('lineNet', full, rows);
    masters = updateGwConfig('lineNet', full, masters);
    if (kindOf(master) === 'SWITCH') masters = updateSwConfig('lineNet', full, masters);
  }
  if (hasWifi) masters = masters.map(({ ssidReqs, ...row }) => ({ ...row, nimboApSsidReqs: ssidReqs }));
  const vlans = (masters[0]?.vlanDhcpConfReqs ?? []).map(withoutPool);
  return [...masters, ...rows].map((row) => {
    const device = switches.find(({ serialNumber }) => serialNumber === row.sn);
    const ports = [...(row.swPortConfReqs ?? []), ...(device ? givenBack(device, tried) : [])];
    const withLinks = device && { swPortConfReqs: [...ports, ...linkRows(device, ports, vlans)] };
    return { ...row, ...withLinks, vlanDhcpConfReqs: vlans };
  });
};

/** Sets the network up. Returns how many seconds the devices will take, if the cloud tells. */
export const pushNoneGwScene = (
  network: NetworkRecord,
  sceneKey: string,
  opsid: number | string,
  rows: SceneDeviceConfig[],
): Promise<number | undefined> =>
  pushAndVerify(network, (groupId) => setNoneGwSceneConfig(groupId, sceneTypeOf(sceneKey), `${opsid}`, rows));
