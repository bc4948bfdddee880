import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getNetworkType } from '../config/getNetworkType';
import { markOf } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { sceneProgramKeyList } from '../sceneTables';
import { type Outcome, outcomeOf, Refused, readSsids, readVlans } from './asking';
import { type PortSituation, writeGatewayPorts, writeSwitchPorts } from './memberPorts';
import { deleteVlan, usersOf, type VlanUser, writeVlanPool } from './vlanPools';
import { recordOf } from './vlanRecords';

const program = sceneProgramKeyList.base.key;

/** Saves a network of cables with its addresses and its ports. `before`: as it was; a new one was nothing. */
export const setSmartSceneLineNet = (
  network: NetworkRecord,
  item: SceneBusinessItem,
  before: Partial<SceneBusinessItem> | undefined,
  { loqDevList = [], vuPortSelected = [] }: PortSituation,
  all: VlanUser[] = [],
): Promise<Outcome> =>
  outcomeOf(async () => {
    await writeVlanPool(network, { item, before, all }, program);
    const vlanBefore = before?.vlan ? Number(before.vlan) : undefined;
    const member = { mark: markOf(item), name: item.workName, vlan: Number(item.vlan), vlanBefore };
    await writeSwitchPorts(network, loqDevList, member);
    if (getNetworkType(network) === 'ovra') await writeGatewayPorts(network, vuPortSelected, member, program);
    return undefined;
  });

/** Deletes a network of cables. `code` -1010: somebody else uses its VLAN. */
export const deleteSmartSceneLineNet = (
  network: NetworkRecord,
  item: VlanUser,
  all: VlanUser[] = [],
): Promise<Outcome> =>
  outcomeOf(async () => {
    const vlans = await readVlans(network, true);
    const wired = usersOf(item.vlan, item, all).filter(({ workType }) => workType !== 'wireless');
    // A colleague may have put a Wi-Fi into it since the page was read.
    const wifis = (await readSsids(network)).filter(({ vlanId }) => `${vlanId}` === item.vlan);
    const names = [...wired.map(({ workName }) => workName), ...wifis.map(({ ssidName }) => ssidName)];
    if (names.length) throw new Refused(I18n.t('NetSceneSmart.cannotDelete', { names: listed(names) }), -1010);
    const isDeleted = await deleteVlan(network, recordOf(vlans, item.vlan), program);
    return isDeleted ? I18n.t('NetSceneSmart.deleteSuccess') : undefined;
  });
