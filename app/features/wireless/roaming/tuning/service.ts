import { isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { judgeNewVersionRealse } from '#/core/helpers/version';
import { deviceTypeList } from '#/model/catalog/productCatalog';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { keyOfNetwork } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudRequest, cloudCall, demand, failed, route } from '#/services/cloud/cloudCall';
import { type Configuration, merge, type PointGroup } from './merge';
import { MAX_LEVEL, type RoamOptimizeAp } from './RoamOptimizeAp';

export const tuningKey = keyOfNetwork('roamOptimize');

type GroupTypes = Record<string, string>;
type Groups = Record<string, { name: string; desc: string }>;
type Levels = Record<string, string>;

type Asked = {
  groupType: [parameters: { scene: string }, data: GroupTypes];
  group: [parameters: { scene: string; group_type: string }, data: Groups];
  lvlRange: [parameters: { scene: string; group_type: string; group: string }, data: Levels];
};

const readAbility = cloudCall(
  (
    groupId: number,
    kind: string,
    parameters: Record<string, string>,
  ): CloudRequest<{
    data: object;
  }> => {
    const { scene, group_type = '', group = '' } = parameters;
    const asked = route`scene=${scene}&group_type=${group_type}&group=${group}`;
    return {
      method: 'GET',
      route: `${route`/service/api/roaming/group/${groupId}/ability/${kind}`}?${asked}&access_token=`,
    };
  },
);

/** Reads how the access points of a kind of place can be grouped, and how far they may reach. */
export const asyncGetRomaAbility = async <K extends keyof Asked>(
  network: NetworkRecord,
  kind: K,
  parameters: Asked[K][0],
): Promise<{ success: boolean; msg: string; data?: Asked[K][1] }> => {
  try {
    const { msg, data } = await atCloud(network, (groupId) => readAbility(groupId, kind, parameters));
    return { success: !!data, msg, data: data as Asked[K][1] | undefined };
  } catch (error) {
    return failed(error);
  }
};

/** The first firmware that supports the optimisation. */
const ROAMING_RELEASE = '07200000';

export const isTooOldToRoam = ({ productClass, softwareVersion }: DeviceRecord): boolean =>
  deviceTypeList.unSupportRoamingAp.includes(productClass) && !judgeNewVersionRealse(softwareVersion, ROAMING_RELEASE);

const canRoam = (device: DeviceRecord) => /^(KIV|WIM)$/.test(device.productType) && !isTooOldToRoam(device);

type Configured = {
  /** The optimisation has been set up. */
  enable: boolean;
  /** It is switched on. */
  isOpen: boolean;
  scene: string;
  groupType: string;
  list: PointGroup[];
};

const path = (groupId: number, of = '') =>
  `${route`/service/api/roaming/group/${groupId}/optimize`}${of}?access_token=`;

const readConfigured = async (network: NetworkRecord): Promise<Configured> => {
  const { data } = await atCloud(network, (groupId) =>
    demand<{ data: Configured }>({ method: 'GET', route: path(groupId) }),
  );
  // Unread is not empty.
  if (!data) throw new Error();
  return { ...data, list: data.list ?? [] };
};

export type SceneOptimizeConf = Configured & { apList: RoamOptimizeAp[] };

export const readRoamOptimize = async (network: NetworkRecord): Promise<SceneOptimizeConf> => {
  const [configured, { success, msg, deviceList }] = await Promise.all([
    readConfigured(network),
    getDevicesList(network, true),
  ]);
  if (!success) throw new Error(msg);
  const places = new Map(configured.list.map((pointGroup) => [pointGroup.sn, pointGroup]));
  const apList = deviceList
    // A device that is left out would count as removed.
    .filter((device) => places.has(device.serialNumber) || canRoam(device))
    .map((device): RoamOptimizeAp => {
      const pointGroup = places.get(device.serialNumber);
      if (!pointGroup) return { ...device };
      const { group: optimizeGroup, level: optimizeLevel } = pointGroup;
      return { ...device, optimizeScene: configured.scene, optimizeGroup, optimizeLevel, isChoose: true };
    });
  return { ...configured, apList };
};

export const switchRoamOptimize = (network: NetworkRecord, isOpen: boolean) =>
  changeAtCloud(
    network,
    (groupId) => demand({ method: 'PUT', route: path(groupId, '/switch'), data: { isOpen } }),
    async () => (await readConfigured(network)).isOpen === isOpen,
  );

export const configurationOf = (scene: string, groupType: string, apList: RoamOptimizeAp[]): Configuration => {
  const list = apList.flatMap(({ serialNumber: sn, optimizeGroup: group, optimizeLevel: level = MAX_LEVEL }) =>
    group ? [{ sn, group, level }] : [],
  );
  return { scene, groupType, list };
};

const isSame = (a: Configuration, b: Configuration) => {
  const places = (list: PointGroup[]) => list.map(({ sn, group, level }) => `${sn} ${group} ${level}`).sort();
  return a.scene === b.scene && a.groupType === b.groupType && `${places(a.list)}` === `${places(b.list)}`;
};

/** `before`: what the user saw, and what he has sent since. By default, nothing was set. */
export const sendRoamOptimize = async (
  network: NetworkRecord,
  scene: string,
  groupType: string,
  apList: RoamOptimizeAp[],
  before: Configuration[] = [{ list: [] }],
): Promise<void> => {
  const wantedConfiguration = configurationOf(scene, groupType, apList);
  const edit = (currentConfiguration: Configuration) => ({
    scene,
    groupType,
    list: merge(before, wantedConfiguration, currentConfiguration),
  });
  const read = (): Promise<Configuration> => readConfigured(network);
  const write = (data: Configuration) =>
    atCloud(network, (groupId) => demand({ method: 'POST', route: path(groupId), data, timeout: 30000, wait: 35000 }));
  const whole = { read, write, isSame };

  await demandWriting(network);
  const current = await read();
  // The same settings are sent again, so there is no change to check.
  if (isSame(edit(current), current)) return makeChange(() => write(edit(current)));
  await makeChange(
    () => readModifyWrite(whole, edit),
    () => isChanged(whole, edit),
  );
};

/** `WAIT`: the access point has not answered yet. */
type Sent = { sn: string; state: 'OK' | 'WAIT' | 'FAILED'; reason?: string };

export const readSending = async (network: NetworkRecord) => {
  const { data } = await atCloud(network, (groupId) =>
    demand<{ data: Sent[] }>({ method: 'GET', route: path(groupId, '/state') }),
  );
  if (!data) throw new Error();
  return { list: data, isRunning: data.some(({ state }) => state === 'WAIT') };
};
