import { type ChangeProgress, editStep, runSteps, type Step } from '#/core/changes/runSteps';
import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PointVlan } from '#/services/cloud/smartSceneNetworks';
import {
  configSmartSceneApVlan,
  configSmartSceneIgmpStatus,
  getSmartSceneApVlan,
} from '#/services/cloud/smartScenePorts';
import { isDefaultVlan } from '../config/cloudVlans';
import { getNetworkType } from '../config/getNetworkType';
import { pointRow } from '../config/pushRows';
import { markOf, portsOf } from '../config/SceneSwitch';
import type { IptvItem } from '../config/SceneWorkConfig';
import { IPTV_NAME } from '../config/sceneDefaults';
import { sceneProgramKeyList } from '../sceneTables';
import { type Outcome, outcomeOf, readVlanPools } from './asking';
import {
  carryVlanSteps,
  freePortsSteps,
  gatewayPortSteps,
  type Member,
  type PortSituation,
  switchPortSteps,
  withVlans,
} from './memberPorts';
import { askForVlan, poolSteps, type VlanUser, vlanRemoval } from './vlanPools';
import { recordOf } from './vlanRecords';
import { demandAlone } from './wiredWrites';

const program = sceneProgramKeyList.iptv.key;

/** The list of access points that pass VLANs on by their own LAN port. */
const points = (network: NetworkRecord) => {
  const sn = gatewaySnOf(network);
  return {
    read: async (): Promise<PointVlan[]> => (await atCloud(network, () => getSmartSceneApVlan(sn))).data ?? [],
    write: (next: PointVlan[]) => atCloud(network, (groupId) => configSmartSceneApVlan(groupId, sn, next, program)),
  };
};

/** Returns the deleted VLANs that access points still pass on. */
const goneVlans = async (network: NetworkRecord): Promise<number[]> => {
  const [rows, vlans] = await Promise.all([points(network).read(), readVlanPools(network, true)]);
  const passed = rows.map(({ vlanId }) => Number(vlanId));
  return passed.filter((vlan) => !isDefaultVlan(vlan) && !recordOf(vlans, vlan));
};

type Television = Pick<IptvItem, 'vlan' | 'devSelected'>;

/** Returns the steps that end television in the network. Its VLAN is deleted last. Throws if a Wi-Fi is in it. */
const tvRemoval = async (network: NetworkRecord, { vlan: number, devSelected }: Television): Promise<Step[]> => {
  const vlan = Number(number);
  const sn = gatewaySnOf(network);
  const record = recordOf(await readVlanPools(network, true), vlan);
  const demand = () => demandAlone(network, `${vlan}`);
  await demand();
  const pool = record && { ...record, gwDhcpPoolSn: record.gwDhcpPoolSn || sn };
  const ending = vlanRemoval(network, pool, program, demand);
  if (getNetworkType(network) !== 'ovra') return ending;
  const { vuPorts = [] } = devSelected.find(({ serialNumber }) => serialNumber === sn) ?? {};
  const places = vuPorts.flatMap((mark, position) => (mark === 1 ? [position] : []));
  const ended = [vlan, ...(await goneVlans(network))];
  return [
    ...freePortsSteps(network, places, vlan, program),
    editStep(points(network), (current) => current.filter(({ vlanId }) => !ended.includes(Number(vlanId)))),
    ...ending,
  ];
};

/** Ends television in the network. */
export const deleteSmartSceneIptv = async (network: NetworkRecord, item: IptvItem): Promise<Outcome> => {
  const progress: ChangeProgress = {};
  const outcome = await outcomeOf(async () => {
    // Its ports are freed first. These requests don't name the network, so the cloud can't check the user's rights.
    await demandWriting(network);
    await runSteps(progress, '', () => tvRemoval(network, item));
    return I18n.t('NetSceneSmart.deleteSuccess');
  });
  return isHalfMade({ progress }) ? { ...outcome, msg: sentences(I18n.t('components.halfway'), outcome.msg) } : outcome;
};

/** Returns the step that makes switches send television only to ports where it is watched. */
const guarding = (network: NetworkRecord, switches: PortSituation['loqDevList'] = [], mark: number): Step[] => {
  const chosenDevices = switches.filter((device) => portsOf(device).some((port) => port.portSelectStatus === mark));
  const rows = chosenDevices.map(({ serialNumber: sn }) => ({ sn, igmpSnoopingEnable: true }));
  return rows.length ? [{ run: () => atCloud(network, (groupId) => configSmartSceneIgmpStatus(groupId, rows)) }] : [];
};

type Form = [
  network: NetworkRecord,
  fromNimbo: boolean,
  item: IptvItem,
  before: Partial<IptvItem> | undefined,
  ports: PortSituation,
  all?: VlanUser[],
];

/** Returns the step that brings television to the chosen access points and takes it from the former ones. */
const pointSteps = async (network: NetworkRecord, { kivSelected, vlan: number }: IptvItem, vlanBefore?: number) => {
  const vlan = Number(number);
  const list = points(network);
  const televisionVlans = [vlan, vlanBefore, ...(await goneVlans(network))];
  const isOurs = ({ applySn, vlanId }: PointVlan) =>
    kivSelected.includes(applySn) || televisionVlans.includes(Number(vlanId));
  const chosen = kivSelected.map((applySn) => pointRow(applySn, vlan));
  const former = (await list.read()).filter(isOurs);
  const others = (current: PointVlan[]) => current.filter((point) => !isOurs(point));
  return editStep(
    list,
    (current) => [...others(current), ...chosen],
    (current) => [...others(current), ...former],
  );
};

/**
 * Returns the steps that bring television into the network: by a port of the gateway and access points, or behind a command-line
 * router by ports of switches. If `item` is switched off, they end it. `before`: television as it was, if there was any.
 */
export const tvSteps = async (...[network, _, item, before, ports, allBusinesses = []]: Form): Promise<Step[]> => {
  const { loqDevList = [], vuPortSelected = [] } = ports;
  const old = before?.key ? before : undefined;
  if (!item.isOpen) return tvRemoval(network, { ...item, ...old });
  await askForVlan(network, item);
  const namedTelevision = { ...item, workName: IPTV_NAME };
  const vlans = await poolSteps(network, { item: namedTelevision, before: old, all: allBusinesses }, program, false);
  const vlanBefore = old?.vlan ? Number(old.vlan) : undefined;
  const member: Member = { mark: markOf(item), name: IPTV_NAME, vlan: Number(item.vlan), vlanBefore };
  if (getNetworkType(network) !== 'ovra') {
    const isGuarded = guarding(network, loqDevList, member.mark);
    return withVlans(vlans, [...switchPortSteps(network, loqDevList, member), ...isGuarded]);
  }
  return withVlans(vlans, [
    ...(await gatewayPortSteps(network, vuPortSelected, { ...member, mark: IPTV_MARK }, program)),
    await pointSteps(network, item, vlanBefore),
    ...(item.kivSelected.length ? await carryVlanSteps(network, member) : []),
  ]);
};
