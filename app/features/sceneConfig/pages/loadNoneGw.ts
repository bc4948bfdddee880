import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { checkLoqSta } from '#/model/scene/config/portMarks';
import { withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultWireItem, defaultWirelessStartId } from '#/model/scene/config/sceneDefaults';
import { readSwitchPanels } from '#/model/scene/readSwitchPanels';
import { allSceneList } from '#/model/scene/sceneTables';
import { getWireless } from '#/model/settings/getWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SceneState } from './sceneState';

type Source = { network: NetworkRecord; sceneSelected: string; deviceList: DeviceRecord[]; isFirstEnter: boolean };

const MAIN = 1;

/** The Wi-Fis that the network has already. The main one is called after the scene. */
const readWifis = async ({ network, isFirstEnter }: Source, sceneName: string): Promise<SceneBusinessItem[]> => {
  if (!isFirstEnter) return [];
  const ssids = await getWireless(network, true, true);
  return ssids.map(({ wlanId, vlanId, ssidName = '', password }, place) => {
    const isMain = Number(wlanId) === MAIN;
    const name = isMain ? `${sceneName}_Wi-Fi`.replace('/', '_') : ssidName;
    return {
      ...structuredClone(defaultWireItem),
      keyId: defaultWirelessStartId + place,
      key: `wireless_${wlanId}`,
      isOpen: true,
      workName: name,
      vlan: `${vlanId || 1}`,
      wireCfg: { wlanId: Number(wlanId), ssidName: name, ssidPassword: password ?? '' },
    };
  });
};

/** A port in a VLAN of its own is not free. */
const TAKEN = 1;

const readSwitches = async (network: NetworkRecord) => {
  const panels = await readSwitchPanels(network);
  if (!panels.length) return [];
  const marked = await checkLoqSta(
    panels.map((one) =>
      withPorts(one, (port) => (Number(port.vlan) > 1 ? { ...port, portSelectStatus: TAKEN } : port)),
    ),
    network,
  );
  if (!marked.length) throw new Error(I18n.t('NoneGwConfig.initLineNetFailed'));
  return marked;
};

/** What a network without a gateway can be set up with. Fails with a text. */
export const loadNoneGw = async (source: Source, note: (text: string) => void): Promise<SceneState> => {
  const { network, sceneSelected: sceneKey, deviceList } = source;
  note(I18n.t('pageSceneConfig.initializingConf'));
  const sceneName = allSceneList.find(({ key }) => key === sceneKey)?.name ?? '';
  const canAddSsid = deviceList.some(
    ({ commonType, productClass = '' }) => commonType === 'AP' || productClass.includes('HOV'),
  );
  const canAddLineNet = deviceList.some(({ commonType }) => commonType === 'SWITCH');
  const [wirelessList, loqDevList] = await Promise.all([
    canAddSsid ? readWifis(source, sceneName) : [],
    canAddLineNet ? readSwitches(network) : [],
  ]);
  return {
    sceneKey,
    sceneName,
    canAddSsid,
    canAddLineNet,
    canSetDhcpPostion: false,
    wirelessList,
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
    gatewayVlans: [],
    vlansBefore: [],
  };
};
