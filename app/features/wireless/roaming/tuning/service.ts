import { judgeNewVersionRealse } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, cloudCall, demand, failed, route } from '#/services/cloud/cloudCall';
import { MAX_LEVEL, type RoamOptimizeAp } from './RoamOptimizeAp';

export const tuningKey = keyOfNetwork('roamOptimize');

type PointGroup = { sn: string; group: string; level: number };

/**
 * The group of each access point, and how far it reaches. `scene` and `groupType` are missing or empty as long as
 * nothing is set.
 */
export type Configuration = { scene?: string; groupType?: string; list: PointGroup[] };

type GroupTypes = Record<string, string>;
type Groups = Record<string, { name: string; desc: string }>;
type Levels = Record<string, string>;

/** What can be asked of the cloud: its parameters, and what it answers. */
type Abilities = {
  groupType: [parameters: { scene: string }, data: GroupTypes];
  group: [parameters: { scene: string; group_type: string }, data: Groups];
  lvlRange: [parameters: { scene: string; group_type: string; group: string }, data: Levels];
};

/**
 * Asks the cloud what can be set in a kind of place (`scene`). `kind`: the ways of grouping access points, the groups,
 * or the levels of a group.
 */
const readAbility = cloudCall(
  (
    groupId: number,
    kind: string,
    parameters: Record<string, string>,
  ): CloudRequest<{
    data: object;
  }> => {
    const { scene, group_type = '', group = '' } = parameters;
    const query = route`scene=${scene}&group_type=${group_type}&group=${group}`;
    return {
      method: 'GET',
      route: `${route`/service/api/roaming/group/${groupId}/ability/${kind}`}?${query}&access_token=`,
    };
  },
);

/** Reads how the access points of a kind of place can be grouped, and how far they may reach. */
export const asyncGetRomaAbility = async <K extends keyof Abilities>(
  network: NetworkRecord,
  kind: K,
  parameters: Abilities[K][0],
): Promise<{ success: boolean; msg: string; data?: Abilities[K][1] }> => {
  try {
    const { msg, data } = await atCloud(network, (groupId) => readAbility(groupId, kind, parameters));
    return { success: !!data, msg, data: data as Abilities[K][1] | undefined };
  } catch (error) {
    return failed(error);
  }
};

/** The first firmware that supports the optimisation. */
const ROAMING_RELEASE = '07200000';

export const isTooOldToRoam = ({ productClass, softwareVersion }: DeviceRecord): boolean =>
  deviceTypeList.unSupportRoamingAp.includes(productClass) && !judgeNewVersionRealse(softwareVersion, ROAMING_RELEASE);

const canRoam = (device: DeviceRecord) => /^(KIV|WIM)$/.test(device.productType) && !isTooOldToRoam(device);

type StoredConfiguration = {
  /** The optimisation has been set up. */
  enable: boolean;
  /** It is switched on. */
  isOpen: boolean;
  scene: string;
  groupType: string;
  list: PointGroup[];
};

/** `part`: "/switch" or "/state"; without it, all settings. */
const pathOf = (groupId: number, part = '') =>
  `${route`/service/api/roaming/group/${groupId}/optimize`}${part}?access_token=`;

const readConfiguration = async (network: NetworkRecord): Promise<StoredConfiguration> => {
  const { data } = await atCloud(network, (groupId) =>
    demand<{ data: StoredConfiguration }>({ method: 'GET', route: pathOf(groupId) }),
  );
  // Unread is not empty.
  if (!data) throw new Error();
  return { ...data, list: data.list ?? [] };
};

export type SceneOptimizeConf = StoredConfiguration & { apList: RoamOptimizeAp[] };

/**
 * Reads the network's roaming settings and its access points, each with its group and level. Throws if either can't be
 * read.
 */
export const readRoamOptimize = async (network: NetworkRecord): Promise<SceneOptimizeConf> => {
  const [configuration, { success, msg, deviceList }] = await Promise.all([
    readConfiguration(network),
    getDevicesList(network, true),
  ]);
  if (!success) throw new Error(msg);
  const findPoint = (device: DeviceRecord) => configuration.list.findLast(({ sn }) => sn === device.serialNumber);
  const apList = deviceList
    // A device that is left out would count as removed.
    .filter((device) => !!findPoint(device) || canRoam(device))
    .map((device): RoamOptimizeAp => {
      const point = findPoint(device);
      if (!point) return { ...device };
      const { group: optimizeGroup, level: optimizeLevel } = point;
      return { ...device, optimizeScene: configuration.scene, optimizeGroup, optimizeLevel, isChoose: true };
    });
  return { ...configuration, apList };
};

export const switchRoamOptimize = (network: NetworkRecord, isOpen: boolean) =>
  changeAtCloud(
    network,
    (groupId) => demand({ method: 'PUT', route: pathOf(groupId, '/switch'), data: { isOpen } }),
    async () => (await readConfiguration(network)).isOpen === isOpen,
  );

const configurationOf = (scene: string, groupType: string, apList: RoamOptimizeAp[]): Configuration => {
  const list: PointGroup[] = [];
  for (const { serialNumber: sn, optimizeGroup: group, optimizeLevel: level = MAX_LEVEL } of apList) {
    if (group) list.push({ sn, group, level });
  }
  return { scene, groupType, list };
};

const isSame = (a: Configuration, b: Configuration) => {
  const textOf = ({ scene, groupType, list }: Configuration) =>
    [scene || '', groupType || '', ...list.map(({ sn, group, level }) => `${sn} ${group} ${level}`).sort()].join();
  return textOf(a) === textOf(b);
};

/**
 * Writes the user's roaming settings to the cloud. Throws if they have changed there since the user saw them (`before`).
 * `before` then becomes what the cloud has, so that the next try succeeds. If the cloud has the user's settings already,
 * it sends them to the access points again.
 */
export const sendRoamOptimize = async (
  network: NetworkRecord,
  scene: string,
  groupType: string,
  apList: RoamOptimizeAp[],
  before: Configuration = { list: [] },
): Promise<void> => {
  const data = configurationOf(scene, groupType, apList);
  const currentConfiguration = await readConfiguration(network);
  const isSentAgain = isSame(data, currentConfiguration);
  if (!isSentAgain && !isSame(before, currentConfiguration)) {
    Object.assign(before, currentConfiguration);
    throw new Error(I18n.t('roamOptimize.changedMeanwhile'));
  }
  await changeAtCloud(
    network,
    (groupId) => demand({ method: 'POST', route: pathOf(groupId), data, timeout: 30000, wait: 35000 }),
    isSentAgain ? undefined : async () => isSame(data, await readConfiguration(network)),
  );
  Object.assign(before, data);
};

/** `WAIT`: the access point has not answered yet. */
type PointState = { sn: string; state: 'OK' | 'WAIT' | 'FAILED'; reason?: string };

export const readSending = async (network: NetworkRecord) => {
  const { data } = await atCloud(network, (groupId) =>
    demand<{ data: PointState[] }>({ method: 'GET', route: pathOf(groupId, '/state') }),
  );
  if (!data) throw new Error();
  return { list: data, isRunning: data.some(({ state }) => state === 'WAIT') };
};
