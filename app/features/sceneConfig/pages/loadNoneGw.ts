import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import { leaderOf } from '#/model/devices/leader';
import { leadsWifi } from '#/model/scene/config/noneGwPush';
import { checkLoqSta } from '#/model/scene/config/portMarks';
import type { SceneSsidReq } from '#/model/scene/config/SceneCloudConfig';
import { type ScenePort, TAKEN_PORT, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem, SsidSchedule } from '#/model/scene/config/SceneWorkConfig';
import { defaultWireItem, defaultWirelessStartId } from '#/model/scene/config/sceneDefaults';
import { readSwitchPanels } from '#/model/scene/readSwitchPanels';
import { allSceneList } from '#/model/scene/sceneTables';
import { demandWireless } from '#/model/settings/getWireless';
import { passwordOf } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SceneState } from './sceneState';

type Source = { network: NetworkRecord; sceneSelected: string; deviceList: DeviceRecord[]; isFirstEnter: boolean };

export const MAIN_WLAN_ID = 1;

export const hasRadios = (devices: DeviceRecord[]) =>
  devices.some(({ commonType, productClass = '' }) => commonType === 'AP' || productClass.includes('HOV'));

const readMaster = async (network: NetworkRecord) => {
  if (network.masterList?.length) return leaderOf(network);
  const masters = await getMasterInfo(network, true);
  if (!masters.success) throw new Error(masters.msg);
  return leaderOf(masters);
};

/**
 * Turns a Wi-Fi that the network has into an item that the user can edit. `tmngt`: the hours in which it is on.
 * `index`: its position in the list of Wi-Fis.
 */
const businessOf = ({ wlanId, vlanId, ssidName, password, tmngt }: SceneSsidReq, index: number): SceneBusinessItem => {
  const item = structuredClone(defaultWireItem);
  return {
    ...item,
    keyId: defaultWirelessStartId + index,
    key: `wireless_${wlanId}`,
    isOpen: true,
    workName: ssidName,
    vlan: `${vlanId || 1}`,
    wireCfg: { wlanId, ssidName, ssidPassword: password ?? '' },
    ipRange: { ...item.ipRange, ipaddr: '' },
    tmngt,
  };
};

/** Reads the Wi-Fis that the network has. */
export const readWifis = async (network: NetworkRecord): Promise<SceneBusinessItem[]> => {
  const ssids = await demandWireless(network);
  return ssids.map((ssid, index) => {
    const { wlanId, vlanId, ssidName = '', tmngt } = ssid;
    const row = { wlanId: Number(wlanId), vlanId: Number(vlanId), ssidName, password: passwordOf(ssid) };
    return businessOf({ ...row, tmngt: tmngt as SsidSchedule | undefined }, index);
  });
};

/** Names the main Wi-Fi of a new network after the scene. */
const nameMainWifi = (wifis: SceneBusinessItem[], sceneName: string): SceneBusinessItem[] => {
  const ssidName = `${sceneName}_Wi-Fi`.replace('/', '_');
  return wifis.map(
    (item): SceneBusinessItem =>
      item.wireCfg.wlanId === MAIN_WLAN_ID
        ? { ...item, workName: ssidName, wireCfg: { ...item.wireCfg, ssidName } }
        : item,
  );
};

/** Reads the switches with their ports. Ports in another VLAN than the default one are marked as taken. */
const readSwitches = async (network: NetworkRecord) => {
  const panels = await readSwitchPanels(network);
  if (!panels.length) return [];
  const markedPanels = panels.map((panel) =>
    withPorts(panel, (port): ScenePort => (Number(port.vlan) > 1 ? { ...port, portSelectStatus: TAKEN_PORT } : port)),
  );
  const switches = await checkLoqSta(markedPanels, network);
  if (!switches.length) throw new Error(I18n.t('NoneGwConfig.initLineNetFailed'));
  return switches;
};

/**
 * Reads what the user can set up in a network without a gateway: its Wi-Fis, and its switches with their ports.
 * Proposes a name for the main Wi-Fi of a new network. Throws with a text for the user. Calls `onWait` with what the
 * loading waits for.
 */
export const loadNoneGw = async (source: Source, onWait: (text: string) => void): Promise<SceneState> => {
  const { network, sceneSelected: sceneKey, deviceList, isFirstEnter } = source;
  onWait(I18n.t('pageSceneConfig.initializingConf'));
  const sceneName = allSceneList.find(({ key }) => key === sceneKey)?.name ?? '';
  const canAddSsid = hasRadios(deviceList) && leadsWifi(await readMaster(network));
  const canAddLineNet = deviceList.some(({ commonType }) => commonType === 'SWITCH');
  const [wifis, loqDevList] = await Promise.all([
    canAddSsid ? readWifis(network) : [],
    canAddLineNet ? readSwitches(network) : [],
  ]);
  return {
    sceneKey,
    sceneName,
    canAddSsid,
    canAddLineNet,
    canSetDhcpPostion: false,
    wirelessList: isFirstEnter ? nameMainWifi(wifis, sceneName) : wifis,
    loqDevList,
    lineNetList: [],
    applicationList: [],
    vuPortSelected: [],
    lanPortIdList: [],
    vuLinkTlDevPorts: [],
    wanVlanList: [],
    allDeviceList: deviceList,
    isNewSwitchSnList: [],
    networkVlanDhcpList: [],
    before: { wirelessList: wifis, lineNetList: [], applicationList: [], loqDevList, vuPortSelected: [] },
  };
};
