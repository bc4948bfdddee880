import { Refused } from '#/core/changes/ensureSuccess';
import { addLeftText, type ReportedStep } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getNetworkType } from '../config/getNetworkType';
import { markOf } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { sceneProgramKeyList } from '../sceneTables';
import { alongSteps } from './addressesAlong';
import { readSceneSsids, readVlanPools } from './asking';
import { gatewayPortSteps, type PortSituation, switchPortSteps, withVlans } from './memberPorts';
import { askForVlan, businessChange, poolSteps, usersOf, type VlanUser, vlanRemoval, withoutUser } from './vlanPools';
import { recordOf } from './vlanRecords';

const program = sceneProgramKeyList.base.key;

type Form = [
  network: NetworkRecord,
  item: SceneBusinessItem,
  before: Partial<SceneBusinessItem> | undefined,
  ports: PortSituation,
  all?: VlanUser[],
];

/**
 * Returns the steps that save a wired network with its addresses, limits and ports. `before`: the network before the
 * change; undefined if it is new.
 */
export const wiredSteps = async (
  ...[network, item, before, ports, allBusinesses = []]: Form
): Promise<ReportedStep[]> => {
  const { loqDevList = [], vuPortSelected = [] } = ports;
  await askForVlan(network, item);
  const {
    currentSubnets: current,
    nextSubnets: next,
    ...vlans
  } = await poolSteps(network, { item, before, all: allBusinesses }, program);
  const vlanBefore = before?.vlan ? Number(before.vlan) : undefined;
  const member = { mark: markOf(item), name: item.workName, vlan: Number(item.vlan), vlanBefore };
  const hasGatewayPorts = getNetworkType(network) === 'ovra';
  const steps = withVlans(vlans, [
    ...switchPortSteps(network, loqDevList, member),
    ...(hasGatewayPorts ? await gatewayPortSteps(network, vuPortSelected, member, program) : []),
  ]);
  const change = businessChange({ currentSubnets: current, nextSubnets: next }, item, before, allBusinesses);
  return [...steps, ...addLeftText('NetSceneSmart.wiredStays', await alongSteps(network, change))];
};

/**
 * Throws with `code` -1010 if others use the VLAN: another user may have added a Wi-Fi to it. Otherwise returns
 * false, for `vlanRemoval`.
 */
export const demandAlone = async (network: NetworkRecord, vlan: string, others: string[] = []): Promise<false> => {
  const wifis = (await readSceneSsids(network)).filter(({ vlanId }) => `${vlanId}` === vlan);
  const names = [...others, ...wifis.map(({ ssidName }) => ssidName)];
  if (names.length) throw new Refused(I18n.t('NetSceneSmart.cannotDelete', { names: listed(names) }), -1010);
  return false;
};

/** Returns the steps that delete a wired network. Throws if others use its VLAN. */
export const wiredRemoval = async (
  network: NetworkRecord,
  item: VlanUser,
  allBusinesses: VlanUser[] = [],
): Promise<ReportedStep[]> => {
  const wired = usersOf(item.vlan, item, allBusinesses).filter(({ workType }) => workType !== 'wireless');
  const names = wired.map(({ workName }) => workName);
  const demand = () => demandAlone(network, item.vlan, names);
  await demand();
  const vlans = await readVlanPools(network, true);
  const record = recordOf(vlans, item.vlan);
  const change = withoutUser(item, allBusinesses, vlans, record);
  return [
    ...vlanRemoval(network, record, program, demand),
    ...addLeftText('NetSceneSmart.restStays', await alongSteps(network, change)),
  ];
};
