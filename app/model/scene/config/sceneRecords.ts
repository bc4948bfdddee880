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

const select = ({ lnid, networkScene = NO_SCENE }: Network, more: Partial<SceneSelectedEntry> = {}) =>
  kvStorage.update<SceneSelectedEntry[]>(SELECTED_SCENES_KEY, (stored) => {
    const list = Array.isArray(stored) ? stored : [];
    const change = { lnid, scene: networkScene, ...more };
    return list.some((row) => row.lnid === lnid)
      ? list.map((row) => (row.lnid === lnid ? { ...row, ...change } : row))
      : [...list, change];
  });

export const updateLocalSceneSelectedList = async (lnid: string, networkScene: string): Promise<void> => {
  await select({ lnid, networkScene });
};

/** Notes that the user has seen the choice of scenes for the network. */
export const setSceneTipStatus = (network: Network): void => {
  select(network, { hasEnterSceneSelector: true }).catch((error) => console.log('the scene tip stays', error));
};

type LanRow = NonNullable<FirstSceneConfig['lanCfg']>[number];
type AddressRange = NonNullable<FirstSceneConfig['staRange']>[number];

const rangeOf = ({ ipstart, limit, netmask }: LanRow) => ({
  ipStart: ipstart,
  ipEnd: longToIp(ipToLong(ipstart) + Number(limit) - 1),
  netmask,
});

/** The important devices of an office get the addresses after those of its clients, up to this one. */
const LAST_OFFICE_HOST = 250;

/** Returns the addresses of each group of clients. */
const staRangeOf = ({ scene = '', lanCfg = [], vlanCfg = {}, ssidCfg = {} }: FirstSceneConfig): AddressRange[] => {
  const { officeVlan, hotelVlan, officeWireVlan } = vlanCfg;
  const rowOf = (...vlans: unknown[]) =>
    lanCfg.find(({ vlanid }) => vlans.some((vlan) => vlan !== undefined && `${vlan}` === `${vlanid}`));
  const ranges: AddressRange[] = [];
  const main = rowOf(officeVlan, hotelVlan);
  if (main) {
    const isApart = officeVlan && officeWireVlan && `${officeVlan}` !== `${officeWireVlan}`;
    const wired = isApart ? rowOf(officeWireVlan) : undefined;
    ranges.push({ type: scene, ipRange: [main, ...(wired ? [wired] : [])].map(rangeOf) });
    const limit = Number(main.limit);
    if (scene === 'office' && limit < LAST_OFFICE_HOST) {
      const prefix = main.ipstart.slice(0, main.ipstart.lastIndexOf('.') + 1);
      const rest = { ipStart: `${prefix}${limit + 1}`, ipEnd: `${prefix}${LAST_OFFICE_HOST}`, netmask: main.netmask };
      ranges.push({ type: 'impDev', ipRange: [rest] });
    }
  }
  for (const type of ['guest', 'vip', 'room'] as const) {
    const row = rowOf(ssidCfg[type]?.vlanId);
    if (row) ranges.push({ type, ipRange: [rangeOf(row)] });
  }
  return ranges;
};

/** Stores the scene that `network` has now, on the phone and in the cloud. `none`: the configuration that stands for no scene. */
export const updateSceneConfig = async (
  network: NetworkRecord,
  work: FirstSceneConfig,
  none: FirstSceneConfig,
): Promise<void> => {
  const { networkScene: scene, nimboGroupId } = network;
  const configTime = getTimeStamp();
  await select(network);
  const record: FirstSceneConfig =
    scene === NO_SCENE ? { ...none, scene } : { ...work, scene, staRange: staRangeOf({ ...work, scene }) };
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

type Configured = Partial<Pick<SceneWorkConfig, 'sceneName' | 'wirelessList' | 'lineNetList' | 'applicationList'>>;

/** Records what a network was set up with. */
export const trackSceneEvent = (
  network: NetworkRecord,
  { sceneName, wirelessList = [], lineNetList = [], applicationList = [] }: Configured,
  startTime: number,
  endTime: number,
  isFirstConf = true,
): void => {
  const items = [...wirelessList, ...lineNetList, ...applicationList].filter(({ enable, isOpen }) => enable && isOpen);
  const countOf = (type: string) => items.filter((item) => 'workType' in item && item.workType === type).length;
  const addedItems = items.filter(({ keyId }) => keyId >= udfineItemStartId);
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
  const isPlain = ([, value]: [string, unknown]) => !Array.isArray(value);
  const confList = items.map((item) => withoutSecrets(Object.fromEntries(Object.entries(item).filter(isPlain))));
  const event = { eventName: 'SCENE_CONF', code: isFirstConf ? 0 : 2, msg: '场景化配置事件' };
  trackSceneToNimbo(network, event, { startTime, endTime, confList });
};
