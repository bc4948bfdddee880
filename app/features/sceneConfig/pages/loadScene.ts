import { Mendable } from '#/components/screen/recoveryAction';
import { judgeNewVersionRealse } from '#/core/helpers/version';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { deviceTypeList, switchProductType } from '#/model/catalog/productCatalog';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { leaderFirst } from '#/model/devices/leader';
import { IPTV_MARK, type SceneView } from '#/model/scene/config/buildScenePush';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { comfireDefaultSceneConfig } from '#/model/scene/config/comfireDefaultSceneConfig';
import type { NetworkType } from '#/model/scene/config/getNetworkType';
import { lanNumbers } from '#/model/scene/config/lanNumbers';
import { checkLoqSta, initVuPortLinked } from '#/model/scene/config/portMarks';
import { checkNimboAllDevStatus } from '#/model/scene/config/readiness';
import type { SceneCloudConfig, SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import { FREE_PORT, markOf, withPorts } from '#/model/scene/config/SceneSwitch';
import type { IptvItem, SceneBusinessItem, SceneDefaultConfig } from '#/model/scene/config/SceneWorkConfig';
import { allSceneConfig, defaultWirelessStartId } from '#/model/scene/config/sceneDefaults';
import { trackSceneToNimbo } from '#/model/scene/config/sceneRecords';
import { transNimboConfigToWorkConfig } from '#/model/scene/config/transNimboConfigToWorkConfig';
import { readSwitchPanels, type SwitchPanel } from '#/model/scene/readSwitchPanels';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { sceneKeyOf } from '#/model/scene/sceneTables';
import { demandWireless } from '#/model/settings/getWireless';
import { mostSsids } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getMasterDev } from '#/services/cloud/devices';
import { getSceneConfig2 } from '#/services/cloud/sceneConfig';
import { getEdgeSwitch, getGwPortStatus } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { inUse, takeLoops } from './edits';
import type { SceneState } from './sceneState';

export type SceneSource = {
  network: NetworkRecord;
  sceneSelected: string;
  masterType: NetworkType;
  /** The network has just been created. */
  isFirstEnter: boolean;
  /** The network has a scene already. */
  isSetUp: boolean;
  totalDevCount?: number;
};

const MAX_NAMES = 5;

/** Returns the error for a network that isn't ready. It names the devices that are offline. */
const notReady = async (network: NetworkRecord, msg: string): Promise<Error> => {
  const { success, deviceList } = await getDevicesList(network, true, { page: 1, perPage: 1000 });
  const offline = success ? deviceList.filter((device) => !isOnlineNow(device)) : [];
  if (!offline.length) return failed(msg);
  const names = offline.slice(0, MAX_NAMES).map(({ aliasName, productClass }) => aliasName || productClass);
  return new Mendable(
    I18n.t('pageSceneConfig.offlineDevices', { names: listed(offline.length > MAX_NAMES ? [...names, '…'] : names) }),
    I18n.t('devDetail.why'),
    () => navigate('NetOffDevInfo', { network, flag: 'FromNimbo', localOnly: false }),
  );
};

const failed = (msg?: string) => new Error(msg || I18n.t('pageSceneConfig.initializingFail'));

/** Reads the devices' present configuration, and adds the proposals of the scene. */
const readConfig = async ({ network, sceneSelected, isFirstEnter, isSetUp }: SceneSource) => {
  const cloud: SceneCloudConfig = await callInTenant(network, () => getSceneConfig2(network.nimboGroupId));
  // Only a scene that the user has just chosen replaces the one in the cloud.
  const scene = (isSetUp && sceneKeyOf(cloud.sceneType)) || sceneSelected;
  const defaults = await comfireDefaultSceneConfig(network, structuredClone(allSceneConfig), scene);
  const current = cloud.code === 0 ? transNimboConfigToWorkConfig(network, cloud, defaults) : undefined;
  // Proposals are used only while the cloud hasn't read a new gateway. Otherwise they would overwrite the customer's settings.
  const sn = network.gwLayerDevices?.[0]?.serialNumber;
  const isNew = isFirstEnter && cloud.code === 0 && !cloud.list?.some((row) => row.sn === sn);
  if (!current && !isNew) throw failed(cloud.msg);
  const config = { ...(current ?? defaults), sceneKey: defaults.sceneKey, sceneName: defaults.sceneName };
  return { config, isKnown: !!current, networkVlanDhcpList: cloud.networkVlanDhcpList ?? [] };
};

/** Names the main Wi-Fi of a new network after the scene. Its password stays. */
const nameMainWifi = async (network: NetworkRecord, config: SceneDefaultConfig): Promise<SceneBusinessItem[]> => {
  const main = (await demandWireless(network)).find(({ wlanId }) => Number(wlanId) === 1);
  const ssidName = `${config.sceneName}_Wi-Fi`.replace('/', '_');
  return config.defaultWireItems.map((item) =>
    item.keyId === defaultWirelessStartId
      ? { ...item, isOpen: true, vlan: '1', wireCfg: { wlanId: 1, ssidName, ssidPassword: main?.password ?? '' } }
      : item,
  );
};

const readGateway = async (network: NetworkRecord) => {
  const query = { page: 1, perPage: 1000, workRole: 'gwLayer' };
  const { deviceList } = await getDevicesList(network, true, query);
  const [gateway] = leaderFirst(network, deviceList);
  if (!gateway || !isOnlineNow(gateway)) throw failed();
  const sn = gateway.serialNumber || network.mainDeviceSn || '';
  const ports = await callInTenant(network, () => getGwPortStatus(sn));
  const list = ports.success && ports.data?.data;
  if (!list) throw failed(ports.msg);
  return { gateway, lanPortIdList: lanNumbers(list) };
};

/** Marks ports that have no item of their own: the cables in a Wi-Fi's VLAN. */
const UNLISTED_KEY_BASE = 10_000;

/** Returns which item has which LAN port. The ports' VLANs tell that. */
const gatewayMarks = (config: SceneDefaultConfig, vlans: SceneVlanDhcpConf[], count: number): number[] => {
  const wired = inUse(config.defaultLineNetItems);
  const television = config.defaultApplications.find((item): item is IptvItem => item.key === 'iptv' && item.enable);
  return Array.from({ length: count }, (_, position) => {
    const isHere = ({ vlanId, vuVlanPortList }: SceneVlanDhcpConf) =>
      !isDefaultVlan(vlanId) && `${vuVlanPortList?.[0]?.port[position]}` === '-1';
    const { vlanId } = vlans.find(isHere) ?? {};
    if (!vlanId) return FREE_PORT;
    if (television?.vlan === `${vlanId}`) return IPTV_MARK;
    return markOf(wired.find(({ vlan }) => vlan === `${vlanId}`) ?? { keyId: UNLISTED_KEY_BASE + vlanId });
  });
};

const readGatewayPorts = async (
  { network, masterType }: SceneSource,
  config: SceneDefaultConfig,
  vlans: SceneVlanDhcpConf[],
) => {
  const { gateway, lanPortIdList } = await readGateway(network);
  const none = { gateWayInfo: gateway, lanPortIdList, vuPortSelected: [], vuLinkTlDevPorts: [] };
  if (masterType !== 'ovra') return none;
  const vuPortSelected = gatewayMarks(config, vlans, lanPortIdList.length);
  const vuLinkTlDevPorts = await initVuPortLinked(network, true, vuPortSelected);
  if (!vuLinkTlDevPorts.includes(1)) throw failed(I18n.t('pageSceneConfig.nothingBehindGateway'));
  return { ...none, vuPortSelected, vuLinkTlDevPorts };
};

/** Marks the ports that the scene's businesses have. */
const markSwitches = (switches: SwitchPanel[], { defaultLineNetItems, defaultApplications }: SceneDefaultConfig) => {
  const iptv = inUse(defaultApplications).flatMap((item) => (item.key === 'iptv' ? [item] : []));
  const takers = [...inUse(defaultLineNetItems), ...iptv];
  return switches.map((panel) =>
    withPorts(panel, (port) => {
      const taker = takers.find(({ devSelected }) =>
        devSelected.some(
          ({ serialNumber, selectPortList }) =>
            serialNumber === panel.serialNumber && selectPortList?.map(Number).includes(port.port),
        ),
      );
      return taker ? { ...port, portSelectStatus: markOf(taker) } : port;
    }),
  );
};

const LOOP_GUARD_MIN_BUILD = '06182818';

/** Chooses loop protection for edge switches, where users plug things in. */
const guardedSwitches = async (network: NetworkRecord, switches: SwitchPanel[]) => {
  const edge = await callInTenant(network, () => getEdgeSwitch(network.nimboGroupId));
  const serials = (edge.success && edge.data?.data) || [];
  return switches.map((panel) => ({
    ...panel,
    isOpenLoop:
      serials.includes(panel.serialNumber) &&
      (panel.productType !== switchProductType.LOQ ||
        judgeNewVersionRealse(panel.softwareVersion ?? '', LOOP_GUARD_MIN_BUILD)),
  }));
};

const isNewManaged = async (network: NetworkRecord, { serialNumber, productClass = '' }: DeviceRecord) => {
  const reply = await callInTenant(network, () => getMasterDev(serialNumber));
  const isNew = reply.success && !!(reply.result as { newSwitch?: unknown } | undefined)?.newSwitch;
  return isNew && (deviceTypeList.SWITCH as readonly string[]).includes(productClass.replace('QK-', ''));
};

const load = async (source: SceneSource, note: (text: string) => void): Promise<SceneState> => {
  const { network, isFirstEnter, isSetUp, totalDevCount } = source;
  note(I18n.t('pageSceneConfig.waitingDeviceOnline'));
  const ready = await checkNimboAllDevStatus(network, totalDevCount, isFirstEnter ? 20 : 0);
  if (ready.code !== 0) throw await notReady(network, ready.msg);

  note(I18n.t('pageSceneConfig.initializingConf'));
  const { config, isKnown, networkVlanDhcpList } = await readConfig(source);
  const panels = await readSwitchPanels(network);
  const marked = panels.length ? await checkLoqSta(markSwitches(panels, config), network) : [];
  if (marked.length < panels.length) throw failed();
  const [gateway, switches, wireless, wanVlanList] = await Promise.all([
    readGatewayPorts(source, config, networkVlanDhcpList),
    guardedSwitches(network, marked),
    isFirstEnter ? nameMainWifi(network, config) : config.defaultWireItems,
    readWanVlans(network),
  ]);
  const managed = switches.filter(({ productType }) => productType === switchProductType.SWITCH);
  const areNew = await Promise.all(managed.map((one) => isNewManaged(network, one)));

  const { defaultWireItems, defaultLineNetItems, defaultApplications, ...frame } = config;
  const before: SceneView = {
    // If the cloud has not read a new network yet, everything is sent.
    wirelessList: isKnown ? defaultWireItems : [],
    lineNetList: isKnown ? defaultLineNetItems : [],
    applicationList: defaultApplications,
    loqDevList: switches,
    vuPortSelected: gateway.vuPortSelected,
  };
  const scene: SceneState = {
    ...frame,
    ...gateway,
    networkVlanDhcpList,
    before,
    wirelessList: wireless,
    lineNetList: defaultLineNetItems,
    applicationList: defaultApplications,
    loqDevList: switches,
    wanVlanList,
    mostSsids: mostSsids(network),
    allDeviceList: ready.data.deviceList ?? [],
    isNewSwitchSnList: managed.filter((_, i) => areNew[i]).map(({ serialNumber }) => serialNumber),
  };
  const guarded = switches.filter(({ isOpenLoop }) => isOpenLoop).map((one) => ({ ...one, enable: true }));
  return !isSetUp && guarded.length ? takeLoops(scene, guarded) : scene;
};

/** Loads a network's scene for its page. Throws with a text for the user. `note` is told what the loading waits for. */
export const loadScene = async (source: SceneSource, note: (text: string) => void): Promise<SceneState> => {
  const startTime = Date.now();
  try {
    return await load(source, note);
  } finally {
    const event = { eventName: 'SCENE_INIT_CONF', code: source.isSetUp ? 2 : 0, msg: '场景化配置页初始化事件' };
    trackSceneToNimbo(source.network, event, { startTime, endTime: Date.now() });
  }
};
