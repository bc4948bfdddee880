import { getCommonType } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setNoneGwSceneConfig } from '#/services/cloud/sceneConfig';
import { linkPortsFor } from '../needs/switchPorts';
import { changedPortsOf } from './changedPorts';
import { updateGwConfig } from './pushRows';
import { pushAndVerify, sceneTypeOf } from './pushScene';
import { activeItemsOf, type SceneView } from './SceneChange';
import type { SceneDeviceConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem, SceneWorkConfig } from './SceneWorkConfig';

type Master = Pick<DeviceRecord, 'serialNumber'> & Partial<Pick<DeviceRecord, 'commonType' | 'productType'>>;

type NoneGwScene = Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList'> & {
  /** The network's main device. */
  master?: Master;
  switches: SceneSwitch[];
  /** What the network has now. */
  before: SceneView;
};

/** Without a gateway, another router gives out the addresses. */
const withoutPool = ({ gwDhcpPoolSn: _gw, swDhcpPoolSn: _sw, ...row }: SceneVlanDhcpConf): SceneVlanDhcpConf => ({
  ...row,
  dhcpPoolEnable: false,
});

/** Returns the kind of the main device. Records that were read on site lack `commonType`. */
const kindOf = (master?: Master) => master?.commonType || getCommonType(master?.productType);

/** Whether the network gets its Wi-Fis from this main device. */
export const leadsWifi = (master?: Master) => ['AP', 'AC'].includes(kindOf(master));

/**
 * Returns a list with the settings of the main device for all Wi-Fis and wired networks. It is empty if the device is
 * unknown.
 */
const mainDeviceConfigs = (
  master: Master | undefined,
  wifis: SceneBusinessItem[],
  wiredNetworks: SceneBusinessItem[],
): SceneDeviceConfig[] => {
  if (!master?.serialNumber) return [];
  let configs: SceneDeviceConfig[] = [{ sn: master.serialNumber, isMaster: true, ssidReqs: [], vlanDhcpConfReqs: [] }];
  for (const wifi of wifis) configs = updateGwConfig('wireless', wifi, configs);
  for (const business of wiredNetworks) configs = updateGwConfig('lineNet', business, configs);
  if (!leadsWifi(master)) return configs;
  return configs.map(({ ssidReqs, ...config }): SceneDeviceConfig => ({ ...config, nimboApSsidReqs: ssidReqs }));
};

/**
 * Returns what is sent to set up Wi-Fis and wired networks where there is no gateway: the settings for the main device,
 * followed by those for each switch.
 */
export const buildNoneGwPush = ({
  wirelessList,
  lineNetList,
  master,
  switches,
  before,
}: NoneGwScene): SceneDeviceConfig[] => {
  const wifis = leadsWifi(master) ? activeItemsOf(wirelessList) : [];
  const wiredNetworks = switches.length ? activeItemsOf(lineNetList) : [];
  const mainConfigs = mainDeviceConfigs(master, wifis, wiredNetworks);
  const switchConfigs = switches
    .filter(({ serialNumber }) => serialNumber !== master?.serialNumber)
    .map(({ serialNumber }): SceneDeviceConfig => ({ sn: serialNumber, isMaster: false }));

  const vlans = (mainConfigs[0]?.vlanDhcpConfReqs ?? []).map(withoutPool);
  const after = { wirelessList, lineNetList, applicationList: [], loqDevList: switches, vuPortSelected: [] };
  const change = { before, after };
  return [...mainConfigs, ...switchConfigs].map((config): SceneDeviceConfig => {
    const device = switches.find(({ serialNumber }) => serialNumber === config.sn);
    if (!device) return { ...config, vlanDhcpConfReqs: vlans };
    const ports = changedPortsOf(change, device);
    return { ...config, swPortConfReqs: [...ports, ...linkPortsFor(device, ports, vlans)], vlanDhcpConfReqs: vlans };
  });
};

/**
 * Sets the network up. Returns how many seconds the devices will take, if the cloud tells. `planCount`: how many plans the
 * cloud had received when the network's settings were read.
 */
export const pushNoneGwScene = (
  network: NetworkRecord,
  planCount: number | undefined,
  sceneKey: string,
  opsid: number | string,
  rows: SceneDeviceConfig[],
): Promise<number | undefined> =>
  pushAndVerify(network, planCount, (groupId) =>
    setNoneGwSceneConfig(groupId, sceneTypeOf(sceneKey), `${opsid}`, rows),
  );
