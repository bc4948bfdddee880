import { type ChangeProgress, editStep, runSteps, type Step } from '#/core/changes/runSteps';
import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { atCloud } from '#/model/cloud/atCloud';
import { noteWrite, readToReplace } from '#/model/cloud/omittedLists';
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
import { isLedByRouter } from '../config/getNetworkType';
import { televisionPointOf } from '../config/pushRows';
import type { SceneVlanDhcpConf } from '../config/SceneCloudConfig';
import { portMarkOf, portsOf, type SceneSwitch } from '../config/SceneSwitch';
import type { IptvItem } from '../config/SceneWorkConfig';
import { IPTV_NAME } from '../config/sceneDefaults';
import { sceneProgramKeyList } from '../sceneTables';
import { type Outcome, outcomeOf, readVlanPools } from './asking';
import type { BusinessInVlan } from './businessesInVlans';
import {
  carryVlanSteps,
  freePortsSteps,
  type Member,
  moveLanPortsSteps,
  moveSwitchPortsSteps,
  type PortSituation,
} from './memberPorts';
import { demandVlan, joinVlanSteps } from './vlanPools';
import { recordOf } from './vlanRecords';
import { deleteVlanSteps } from './vlanSteps';
import { demandAlone } from './wiredWrites';

const program = sceneProgramKeyList.iptv.key;

/** Reads and writes the list of access points that pass VLANs on by their own LAN port. */
const accessToPoints = (network: NetworkRecord) => {
  const sn = gatewaySnOf(network);
  const listName = `access points with VLANs ${sn}`;
  return {
    read: async (): Promise<PointVlan[]> => {
      const ask = () => atCloud(network, () => getSmartSceneApVlan(sn));
      return (await readToReplace(listName, ask, ({ data }) => data)).data ?? [];
    },
    write: (points: PointVlan[]) => {
      noteWrite(listName, points);
      return atCloud(network, (groupId) => configSmartSceneApVlan(groupId, sn, points, program));
    },
  };
};

/** Returns the deleted VLANs that access points still pass on. */
const readDeletedVlans = async (network: NetworkRecord): Promise<number[]> => {
  const [points, vlans] = await Promise.all([accessToPoints(network).read(), readVlanPools(network, true)]);
  const passedVlans = points.map(({ vlanId }) => Number(vlanId));
  return passedVlans.filter((vlan) => !isDefaultVlan(vlan) && !recordOf(vlans, vlan));
};

type Television = Pick<IptvItem, 'vlan' | 'devSelected'>;

/**
 * Returns the steps that switch television off in a project: they free its ports, take its VLAN from the access points,
 * and delete the VLAN last. The access points also lose VLANs that were deleted earlier. Throws if a Wi-Fi uses the
 * VLAN.
 */
const endTelevisionSteps = async (network: NetworkRecord, { vlan, devSelected }: Television): Promise<Step[]> => {
  const number = Number(vlan);
  const sn = gatewaySnOf(network);
  const record = recordOf(await readVlanPools(network, true), number);
  await demandAlone(network, `${number}`);
  const deletedRecord: SceneVlanDhcpConf | undefined = record && { ...record, gwDhcpPoolSn: record.gwDhcpPoolSn || sn };
  const deleteVlan = deleteVlanSteps(network, deletedRecord, program);
  if (isLedByRouter(network)) return deleteVlan;

  const { vuPorts = [] } = devSelected.find(({ serialNumber }) => serialNumber === sn) ?? {};
  const televisionPorts = [...vuPorts.keys()].filter((position) => vuPorts[position] === 1);
  const endedVlans = [number, ...(await readDeletedVlans(network))];
  const withoutEnded = (points: PointVlan[]) => points.filter(({ vlanId }) => !endedVlans.includes(Number(vlanId)));
  return [
    ...freePortsSteps(network, televisionPorts, number, program),
    editStep(accessToPoints(network), withoutEnded),
    ...deleteVlan,
  ];
};

/** Ends television in the network. */
export const deleteSmartSceneIptv = async (network: NetworkRecord, item: IptvItem): Promise<Outcome> => {
  const progress: ChangeProgress = {};
  const outcome = await outcomeOf(async () => {
    // Its ports are freed first. These requests don't name the network, so the cloud can't check the user's rights.
    await demandWriting(network);
    await runSteps(progress, '', () => endTelevisionSteps(network, item));
    return I18n.t('NetSceneSmart.deleteSuccess');
  });
  return isHalfMade({ progress }) ? { ...outcome, msg: sentences(I18n.t('components.halfway'), outcome.msg) } : outcome;
};

/**
 * Returns the step that makes switches send television only to ports where it is watched. `mark`: that of television on
 * ports.
 */
const filterTelevisionSteps = (network: NetworkRecord, switches: SceneSwitch[], mark: number): Step[] => {
  const switchesInUse = switches.filter((device) => portsOf(device).some((port) => port.portSelectStatus === mark));
  const rows = switchesInUse.map(({ serialNumber: sn }) => ({ sn, igmpSnoopingEnable: true }));
  return rows.length ? [{ run: () => atCloud(network, (groupId) => configSmartSceneIgmpStatus(groupId, rows)) }] : [];
};

/** Returns the step that brings television to the chosen access points and takes it from the former ones. */
const movePointsStep = async (network: NetworkRecord, { kivSelected, vlan }: IptvItem, vlanBefore?: number) => {
  const access = accessToPoints(network);
  const televisionVlans = [Number(vlan), vlanBefore, ...(await readDeletedVlans(network))];
  const isForTelevision = ({ applySn, vlanId }: PointVlan) =>
    kivSelected.includes(applySn) || televisionVlans.includes(Number(vlanId));
  const newPoints = kivSelected.map((applySn) => televisionPointOf(applySn, Number(vlan)));
  const oldPoints = (await access.read()).filter(isForTelevision);
  const otherPointsOf = (points: PointVlan[]) => points.filter((point) => !isForTelevision(point));
  return editStep(
    access,
    (currentPoints) => [...otherPointsOf(currentPoints), ...newPoints],
    (currentPoints) => [...otherPointsOf(currentPoints), ...oldPoints],
  );
};

type Form = [
  network: NetworkRecord,
  fromNimbo: boolean,
  item: IptvItem,
  before: Partial<IptvItem> | undefined,
  ports: PortSituation,
  all?: BusinessInVlan[],
];

/**
 * Returns the steps that save the user's settings for television (`item`): its VLAN, and where TV sets get it. These
 * are ports of the gateway and access points or, behind a command-line router, ports of switches. If `item` is switched
 * off, the steps end television. `before`: its settings before the change, if there were any.
 */
export const saveTelevisionSteps = async (
  ...[network, _, item, before, ports, allBusinesses = []]: Form
): Promise<Step[]> => {
  const { loqDevList = [], vuPortSelected = [] } = ports;
  const oldTelevision = before?.key ? before : undefined;
  if (!item.isOpen) return endTelevisionSteps(network, { ...item, ...oldTelevision });
  await demandVlan(network, item);
  const newTelevision: IptvItem = { ...item, workName: IPTV_NAME };
  const edited = { newBusiness: newTelevision, oldBusiness: oldTelevision, allBusinesses };
  const { enter, leave } = await joinVlanSteps(network, edited, program, false);

  const vlanBefore = oldTelevision?.vlan ? Number(oldTelevision.vlan) : undefined;
  const member: Member = { mark: portMarkOf(item), name: IPTV_NAME, vlan: Number(item.vlan), vlanBefore };
  if (isLedByRouter(network)) {
    return [
      ...enter,
      ...moveSwitchPortsSteps(network, loqDevList, member),
      ...filterTelevisionSteps(network, loqDevList, member.mark),
      ...leave,
    ];
  }
  return [
    ...enter,
    ...(await moveLanPortsSteps(network, vuPortSelected, { ...member, mark: IPTV_MARK }, program)),
    await movePointsStep(network, item, vlanBefore),
    ...(item.kivSelected.length ? await carryVlanSteps(network, member) : []),
    ...leave,
  ];
};
