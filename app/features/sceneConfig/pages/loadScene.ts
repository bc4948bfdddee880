import { Mendable } from '#/components/screen/recoveryAction';
import { judgeNewVersionRealse } from '#/core/helpers/version';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { deviceTypeList, switchProductType } from '#/model/catalog/productCatalog';
import type { DeviceListQuery } from '#/model/devices/DeviceListQuery';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { leaderFirst } from '#/model/devices/leader';
import { comfireDefaultSceneConfig } from '#/model/scene/config/comfireDefaultSceneConfig';
import type { NetworkType } from '#/model/scene/config/getNetworkType';
import { lanNumbers } from '#/model/scene/config/lanNumbers';
import { checkLoqSta, initVuPortLinked, lanPortMarksOf, markSwitches } from '#/model/scene/config/portMarks';
import { checkNimboAllDevStatus } from '#/model/scene/config/readiness';
import type { SceneView } from '#/model/scene/config/SceneChange';
import type { SceneCloudConfig, SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneBusinessItem, SceneDefaultConfig } from '#/model/scene/config/SceneWorkConfig';
import { allSceneConfig, defaultWirelessStartId } from '#/model/scene/config/sceneDefaults';
import { trackSceneToNimbo } from '#/model/scene/config/sceneRecords';
import { transNimboConfigToWorkConfig } from '#/model/scene/config/transNimboConfigToWorkConfig';
import { readSwitchPanels, type SwitchPanel } from '#/model/scene/readSwitchPanels';
import { readWanVlans } from '#/model/scene/readWanVlans';
import { sceneKeyOf } from '#/model/scene/sceneTables';
import { demandWireless } from '#/model/settings/getWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getMasterDev } from '#/services/cloud/devices';
import { getSceneConfig2 } from '#/services/cloud/sceneConfig';
import { getEdgeSwitch, getGwPortStatus } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { putLoopGuards } from './edits';
import type { SceneState } from './sceneState';

export type SceneSource = {
  network: NetworkRecord;
  sceneSelected: string;
  masterType: NetworkType;
  /** The network has just been created. */
  isFirstEnter: boolean;
  /** The network has a scene already. */
  hasScene: boolean;
  totalDevCount?: number;
};

const MAX_NAMES = 5;

const loadingError = (msg?: string) => new Error(msg || I18n.t('pageSceneConfig.initializingFail'));

/**
 * Returns the error for a network that isn't ready. It names the devices that are offline, and leads to the reasons.
 */
const notReadyError = async (network: NetworkRecord, msg: string): Promise<Error> => {
  const { success, deviceList } = await getDevicesList(network, true, { page: 1, perPage: 1000 });
  const offlineDevices = success ? deviceList.filter((device) => !isOnlineNow(device)) : [];
  if (!offlineDevices.length) return loadingError(msg);
  const names = offlineDevices.slice(0, MAX_NAMES).map(({ aliasName, productClass }) => aliasName || productClass);
  if (offlineDevices.length > MAX_NAMES) names.push('…');
  return new Mendable(I18n.t('pageSceneConfig.offlineDevices', { names: listed(names) }), I18n.t('devDetail.why'), () =>
    navigate('NetOffDevInfo', { network, flag: 'FromNimbo', localOnly: false }),
  );
};

/**
 * Reads the devices' current configuration, and adds the proposals of the scene. `isKnown`: the cloud has read the
 * configuration; otherwise there are only proposals.
 */
const readConfig = async ({ network, sceneSelected, isFirstEnter, hasScene }: SceneSource) => {
  const cloud: SceneCloudConfig = await callInTenant(network, () => getSceneConfig2(network.nimboGroupId));
  // Only a scene that the user has just chosen replaces the one in the cloud.
  const sceneKey = (hasScene && sceneKeyOf(cloud.sceneType)) || sceneSelected;
  const proposals = await comfireDefaultSceneConfig(network, structuredClone(allSceneConfig), sceneKey);
  const current = cloud.code === 0 ? transNimboConfigToWorkConfig(network, cloud, proposals) : undefined;
  // Proposals are used only while the cloud hasn't read a new gateway. Otherwise they would overwrite the customer's
  // settings.
  const sn = network.gwLayerDevices?.[0]?.serialNumber;
  const isNewGateway = isFirstEnter && cloud.code === 0 && !cloud.list?.some((row) => row.sn === sn);
  if (!current && !isNewGateway) throw loadingError(cloud.msg);
  const config = { ...(current ?? proposals), sceneKey: proposals.sceneKey, sceneName: proposals.sceneName };
  return { config, isKnown: !!current, networkVlanDhcpList: cloud.networkVlanDhcpList ?? [] };
};

/** Names the main Wi-Fi of a new network after the scene. Its password stays. */
const nameMainWifi = async (network: NetworkRecord, config: SceneDefaultConfig): Promise<SceneBusinessItem[]> => {
  const mainSsid = (await demandWireless(network)).find(({ wlanId }) => Number(wlanId) === 1);
  const ssidName = `${config.sceneName}_Wi-Fi`.replace('/', '_');
  return config.defaultWireItems.map(
    (item): SceneBusinessItem =>
      item.keyId === defaultWirelessStartId
        ? { ...item, isOpen: true, vlan: '1', wireCfg: { wlanId: 1, ssidName, ssidPassword: mainSsid?.password ?? '' } }
        : item,
  );
};

/** Returns the network's gateway, and the numbers of its LAN ports. Throws if it is offline. */
const readGateway = async (network: NetworkRecord) => {
  const query: DeviceListQuery = { page: 1, perPage: 1000, workRole: 'gwLayer' };
  const { deviceList } = await getDevicesList(network, true, query);
  const [gateway] = leaderFirst(network, deviceList);
  if (!gateway || !isOnlineNow(gateway)) throw loadingError();
  const sn = gateway.serialNumber || network.mainDeviceSn || '';
  const reply = await callInTenant(network, () => getGwPortStatus(sn));
  const ports = reply.success && reply.data?.data;
  if (!ports) throw loadingError(reply.msg);
  return { gateway, lanPortIdList: lanNumbers(ports) };
};

/**
 * Reads the gateway and which item has which of its LAN ports. Only some gateways can divide their ports into VLANs.
 */
const readGatewayPorts = async (
  { network, masterType }: SceneSource,
  config: SceneDefaultConfig,
  vlans: SceneVlanDhcpConf[],
) => {
  const { gateway, lanPortIdList } = await readGateway(network);
  const gatewayWithoutVlans = { gateWayInfo: gateway, lanPortIdList, vuPortSelected: [], vuLinkTlDevPorts: [] };
  if (masterType !== 'ovra') return gatewayWithoutVlans;
  const vuPortSelected = lanPortMarksOf(
    { lineNetList: config.defaultLineNetItems, applicationList: config.defaultApplications },
    vlans,
    lanPortIdList.length,
  );
  const vuLinkTlDevPorts = await initVuPortLinked(network, true, vuPortSelected);
  if (!vuLinkTlDevPorts.includes(1)) throw loadingError(I18n.t('pageSceneConfig.nothingBehindGateway'));
  return { ...gatewayWithoutVlans, vuPortSelected, vuLinkTlDevPorts };
};

const LOOP_GUARD_MIN_BUILD = '06182818';

/** Older smart switches have no loop protection. */
const canGuardLoops = ({ productType, softwareVersion = '' }: SwitchPanel) =>
  productType !== switchProductType.LOQ || judgeNewVersionRealse(softwareVersion, LOOP_GUARD_MIN_BUILD);

/** Proposes loop protection for edge switches, where users plug things in. */
const withLoopGuards = async (network: NetworkRecord, switches: SwitchPanel[]) => {
  const reply = await callInTenant(network, () => getEdgeSwitch(network.nimboGroupId));
  const edgeSerials = (reply.success && reply.data?.data) || [];
  return switches.map((panel) => ({
    ...panel,
    isOpenLoop: edgeSerials.includes(panel.serialNumber) && canGuardLoops(panel),
  }));
};

/** Tells whether a managed switch is of the new generation. */
const isNewGeneration = async (network: NetworkRecord, { serialNumber, productClass = '' }: DeviceRecord) => {
  const reply = await callInTenant(network, () => getMasterDev(serialNumber));
  const isNew = reply.success && !!(reply.result as { newSwitch?: unknown } | undefined)?.newSwitch;
  return isNew && (deviceTypeList.SWITCH as readonly string[]).includes(productClass.replace('QK-', ''));
};

/** Returns the serial numbers of the managed switches of the new generation. */
const findNewSwitches = async (network: NetworkRecord, switches: SwitchPanel[]) => {
  const managedSwitches = switches.filter(({ productType }) => productType === switchProductType.SWITCH);
  const areNew = await Promise.all(managedSwitches.map((device) => isNewGeneration(network, device)));
  return managedSwitches.filter((_, index) => areNew[index]).map(({ serialNumber }) => serialNumber);
};

/**
 * Reads the scene of a network with a gateway: its Wi-Fis, wired networks, applications and ports. It has what the
 * devices are set to, and what the app proposes to add. Waits first until the devices are online, and tells `onWait`
 * so.
 */
const readScene = async (source: SceneSource, onWait: (text: string) => void): Promise<SceneState> => {
  const { network, isFirstEnter, hasScene, totalDevCount } = source;
  onWait(I18n.t('pageSceneConfig.waitingDeviceOnline'));
  const maxRetries = isFirstEnter ? 20 : 0;
  const readiness = await checkNimboAllDevStatus(network, totalDevCount, maxRetries);
  if (readiness.code !== 0) throw await notReadyError(network, readiness.msg);

  onWait(I18n.t('pageSceneConfig.initializingConf'));
  const { config, isKnown, networkVlanDhcpList } = await readConfig(source);
  const panels = await readSwitchPanels(network);
  const markedPanels = panels.length
    ? await checkLoqSta(
        markSwitches(panels, { lineNetList: config.defaultLineNetItems, applicationList: config.defaultApplications }),
        network,
      )
    : [];
  if (markedPanels.length < panels.length) throw loadingError();
  const [gateway, switches, wirelessList, wanVlanList] = await Promise.all([
    readGatewayPorts(source, config, networkVlanDhcpList),
    withLoopGuards(network, markedPanels),
    isFirstEnter ? nameMainWifi(network, config) : config.defaultWireItems,
    readWanVlans(network),
  ]);
  const isNewSwitchSnList = await findNewSwitches(network, switches);

  const { defaultWireItems, defaultLineNetItems, defaultApplications, ...settings } = config;
  const before: SceneView = {
    // If the cloud has not read a new network yet, everything is sent.
    wirelessList: isKnown ? defaultWireItems : [],
    lineNetList: isKnown ? defaultLineNetItems : [],
    applicationList: defaultApplications,
    loqDevList: switches,
    vuPortSelected: gateway.vuPortSelected,
  };
  const scene: SceneState = {
    ...settings,
    ...gateway,
    networkVlanDhcpList,
    before,
    wirelessList,
    lineNetList: defaultLineNetItems,
    applicationList: defaultApplications,
    loqDevList: switches,
    wanVlanList,
    allDeviceList: readiness.data.deviceList ?? [],
    isNewSwitchSnList,
  };
  // A network's first scene turns on loop protection at the switches where users plug things in.
  const switchesToGuard = switches.filter(({ isOpenLoop }) => isOpenLoop);
  if (hasScene || !switchesToGuard.length) return scene;
  return putLoopGuards(
    scene,
    switchesToGuard.map((device) => ({ ...device, enable: true })),
  );
};

/**
 * Loads a network's scene for its page. Throws with a text for the user. Calls `onWait` with what the loading waits
 * for.
 */
export const loadScene = async (source: SceneSource, onWait: (text: string) => void): Promise<SceneState> => {
  const startTime = Date.now();
  try {
    return await readScene(source, onWait);
  } finally {
    const event = { eventName: 'SCENE_INIT_CONF', code: source.hasScene ? 2 : 0, msg: '场景化配置页初始化事件' };
    trackSceneToNimbo(source.network, event, { startTime, endTime: Date.now() });
  }
};
