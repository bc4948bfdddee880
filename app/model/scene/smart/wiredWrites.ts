import { Refused } from '#/core/changes/ensureSuccess';
import { addLeftText, type ReportedStep } from '#/core/changes/runStepsAndReport';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isLedByRouter } from '../config/getNetworkType';
import { portMarkOf } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { sceneProgramKeyList } from '../sceneTables';
import { followChangeSteps } from './addressesAlong';
import { readSceneSsids, readVlanPools } from './asking';
import { businessChange, businessDeletion } from './businessChange';
import { type BusinessInVlan, otherBusinessesIn } from './businessesInVlans';
import { moveLanPortsSteps, moveSwitchPortsSteps, type PortSituation } from './memberPorts';
import { demandVlan, joinVlanSteps } from './vlanPools';
import { recordOf } from './vlanRecords';
import { deleteVlanSteps } from './vlanSteps';

const program = sceneProgramKeyList.base.key;

type Form = [
  network: NetworkRecord,
  item: SceneBusinessItem,
  before: Partial<SceneBusinessItem> | undefined,
  ports: PortSituation,
  all?: BusinessInVlan[],
];

/**
 * Returns the steps that save a wired network: its VLAN and addresses, its ports at switches and gateway, and its speed
 * limit. `before`: the network before the user's change; undefined if it is new.
 */
export const saveWiredSteps = async (
  ...[network, item, before, ports, allBusinesses = []]: Form
): Promise<ReportedStep[]> => {
  const { loqDevList = [], vuPortSelected = [] } = ports;
  await demandVlan(network, item);
  const { enter, leave, ...subnets } = await joinVlanSteps(
    network,
    { newBusiness: item, oldBusiness: before, allBusinesses },
    program,
  );
  const vlanBefore = before?.vlan ? Number(before.vlan) : undefined;
  const member = { mark: portMarkOf(item), name: item.workName, vlan: Number(item.vlan), vlanBefore };
  const hasGatewayPorts = !isLedByRouter(network);
  const followingSteps = await followChangeSteps(network, businessChange(subnets, item, before, allBusinesses));
  return [
    ...enter,
    ...moveSwitchPortsSteps(network, loqDevList, member),
    ...(hasGatewayPorts ? await moveLanPortsSteps(network, vuPortSelected, member, program) : []),
    ...leave,
    ...addLeftText('NetSceneSmart.wiredStays', followingSteps),
  ];
};

/** Throws with `code` -1010 if others use the VLAN: another user may have added a Wi-Fi to it. */
export const demandAlone = async (network: NetworkRecord, vlan: string, otherNames: string[] = []): Promise<void> => {
  const wifis = (await readSceneSsids(network)).filter(({ vlanId }) => `${vlanId}` === vlan);
  const names = [...otherNames, ...wifis.map(({ ssidName }) => ssidName)];
  if (names.length) throw new Refused(I18n.t('NetSceneSmart.cannotDelete', { names: listed(names) }), -1010);
};

/**
 * Returns the steps that delete a wired network with its VLAN, and adapt what was set for its addresses: speed limits,
 * routes and blocked applications. Throws if a Wi-Fi or another business uses the VLAN.
 */
export const deleteWiredSteps = async (
  network: NetworkRecord,
  item: BusinessInVlan,
  allBusinesses: BusinessInVlan[] = [],
): Promise<ReportedStep[]> => {
  // Without the Wi-Fis: `demandAlone` reads the current ones.
  const otherNames = otherBusinessesIn(item.vlan, item, allBusinesses)
    .filter(({ workType }) => workType !== 'wireless')
    .map(({ workName }) => workName);
  await demandAlone(network, item.vlan, otherNames);
  const vlans = await readVlanPools(network, true);
  const record = recordOf(vlans, item.vlan);
  const followingSteps = await followChangeSteps(network, businessDeletion(item, allBusinesses, vlans, record));
  return [...deleteVlanSteps(network, record, program), ...addLeftText('NetSceneSmart.restStays', followingSteps)];
};
