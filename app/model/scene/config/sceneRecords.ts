import { ipToLong, longToIp } from '#/core/helpers/ipv4';
import { getTimeStamp } from '#/core/helpers/time';
import { kvStorage } from '#/core/storage/kvStorage';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { withoutSecrets } from '#/core/telemetry/secretFields';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type KeyValues, updateNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { setNetworkSceneConfig } from '#/services/cloud/sceneRecord';
import { callInTenant } from '#/services/cloud/tenants';
import type { SceneWorkConfig } from './SceneWorkConfig';
import { udfineItemStartId } from './sceneDefaults';
import type { FirstSceneConfig, SceneSelectedEntry } from './storedScenes';

export const SELECTED_SCENES_KEY = 'sceneSelectedList';
export const NO_SCENE = 'normal';

type Network = Pick<NetworkRecord, 'lnid' | 'networkScene'>;

/** Stores on the phone which scene a network has. `furtherFields`: further fields of its entry. */
const storeSelection = ({ lnid, networkScene = NO_SCENE }: Network, furtherFields: Partial<SceneSelectedEntry> = {}) =>
  kvStorage.update<SceneSelectedEntry[]>(SELECTED_SCENES_KEY, (storedEntries) => {
    const entries = Array.isArray(storedEntries) ? storedEntries : [];
    const newEntry = { lnid, scene: networkScene, ...furtherFields };
    return entries.some((entry) => entry.lnid === lnid)
      ? entries.map((entry) => (entry.lnid === lnid ? { ...entry, ...newEntry } : entry))
      : [...entries, newEntry];
  });

export const updateLocalSceneSelectedList = async (lnid: string, networkScene: string): Promise<void> => {
  await storeSelection({ lnid, networkScene });
};

/** Notes that the user has seen the choice of scenes for the network. */
export const setSceneTipStatus = (network: Network): void => {
  storeSelection(network, { hasEnterSceneSelector: true }).catch((error) => console.log('the scene tip stays', error));
};

type LanRow = NonNullable<FirstSceneConfig['lanCfg']>[number];
type AddressRange = NonNullable<FirstSceneConfig['staRange']>[number];

const rangeOf = ({ ipstart, limit, netmask }: LanRow) => ({
  ipStart: ipstart,
  ipEnd: longToIp(ipToLong(ipstart) + Number(limit) - 1),
  netmask,
});

const LAST_OFFICE_HOST = 250;

/** Returns the addresses for the important devices of an office: those that its clients leave. */
const remainingRangeOf = ({ ipstart, limit, netmask }: LanRow) => {
  const prefix = ipstart.slice(0, ipstart.lastIndexOf('.') + 1);
  return { ipStart: `${prefix}${Number(limit) + 1}`, ipEnd: `${prefix}${LAST_OFFICE_HOST}`, netmask };
};

/**
 * Returns which addresses each group of clients gets, such as guests, hotel rooms or an office's computers. `impDev`:
 * the addresses that an office keeps for important devices.
 */
const staRangeOf = ({ scene = '', lanCfg = [], vlanCfg = {}, ssidCfg = {} }: FirstSceneConfig): AddressRange[] => {
  const { officeVlan, hotelVlan, officeWireVlan } = vlanCfg;
  const findLan = (...vlans: unknown[]) =>
    lanCfg.find(({ vlanid }) => vlans.some((vlan) => vlan !== undefined && `${vlan}` === `${vlanid}`));
  const ranges: AddressRange[] = [];
  const mainLan = findLan(officeVlan, hotelVlan);
  if (mainLan) {
    const isWiredApart = officeVlan && officeWireVlan && `${officeVlan}` !== `${officeWireVlan}`;
    const wiredLan = isWiredApart ? findLan(officeWireVlan) : undefined;
    ranges.push({ type: scene, ipRange: [mainLan, ...(wiredLan ? [wiredLan] : [])].map(rangeOf) });
    const hasRemaining = scene === 'office' && Number(mainLan.limit) < LAST_OFFICE_HOST;
    if (hasRemaining) ranges.push({ type: 'impDev', ipRange: [remainingRangeOf(mainLan)] });
  }
  for (const type of ['guest', 'vip', 'room'] as const) {
    const lan = findLan(ssidCfg[type]?.vlanId);
    if (lan) ranges.push({ type, ipRange: [rangeOf(lan)] });
  }
  return ranges;
};

/**
 * Stores on the phone and in the cloud for which kind of place (`networkScene`) the network is set up, and with which
 * settings (`config`). If it isn't set up for any, stores `emptyConfig` instead.
 */
export const updateSceneConfig = async (
  network: NetworkRecord,
  config: FirstSceneConfig = {},
  emptyConfig: FirstSceneConfig = {},
): Promise<void> => {
  const { networkScene: scene, nimboGroupId } = network;
  const configTime = getTimeStamp();
  await storeSelection(network);
  const record: FirstSceneConfig =
    scene === NO_SCENE ? { ...emptyConfig, scene } : { ...config, scene, staRange: staRangeOf({ ...config, scene }) };
  await setNetworkSceneConfig({ ...record, lnid: network.lnid, configTime, hasUpload: true });
  await keepOnRecord(network, { networkScene: scene }, true);
  if (!nimboGroupId) return;
  const data: KeyValues = { groupId: nimboGroupId, list: [{ key: 'networkScene', value: scene || NO_SCENE }] };
  await callInTenant(network, () => updateNetworkKvFromNimbo(network, data));
};

type SceneEvent = { eventName: string; code: number; msg: string };

/** Records a step of the work on a network's scene. */
export const trackSceneToNimbo = (
  { lnid, mainDeviceSn }: Pick<NetworkRecord, 'lnid' | 'mainDeviceSn'>,
  event: SceneEvent,
  data: Record<string, unknown> = {},
): void => collectPTechData({ ...event, lnid, sn: mainDeviceSn }, data);

type SceneSettings = Partial<Pick<SceneWorkConfig, 'sceneName' | 'wirelessList' | 'lineNetList' | 'applicationList'>>;

/**
 * Reports for statistics what a network was set up with: how many Wi-Fis and wired networks, and which settings,
 * without passwords.
 */
export const trackSceneEvent = (
  network: NetworkRecord,
  { sceneName, wirelessList = [], lineNetList = [], applicationList = [] }: SceneSettings,
  startTime: number,
  endTime: number,
  isFirstConf = true,
): void => {
  const activeItems = [...wirelessList, ...lineNetList, ...applicationList].filter(
    ({ enable, isOpen }) => enable && isOpen,
  );
  const countOf = (type: string) => activeItems.filter((item) => 'workType' in item && item.workType === type).length;
  const addedItems = activeItems.filter(({ keyId }) => keyId >= udfineItemStartId);
  trackEvent(
    eventRecords.evSetSceneCfgItem2,
    {
      scene: sceneName,
      isFirstConf,
      wirelessNum: countOf('wireless'),
      lineNetNum: countOf('lineNet'),
      ...Object.fromEntries(addedItems.map(({ businessType, key }) => [businessType || key, true])),
    },
    network,
  );
  const withoutLists = (item: object) =>
    Object.fromEntries(Object.entries(item).filter(([, value]) => !Array.isArray(value)));
  const confList = activeItems.map((item) => withoutSecrets(withoutLists(item)));
  const event = { eventName: 'SCENE_CONF', code: isFirstConf ? 0 : 2, msg: '场景化配置事件' };
  trackSceneToNimbo(network, event, { startTime, endTime, confList });
};
