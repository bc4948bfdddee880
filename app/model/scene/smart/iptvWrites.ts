import { I18n } from '#/core/text/I18n';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PointVlan } from '#/services/cloud/smartSceneNetworks';
import {
  configSmartSceneApVlan,
  configSmartSceneIgmpStatus,
  getSmartSceneApVlan,
} from '#/services/cloud/smartScenePorts';
import { getNetworkType } from '../config/getNetworkType';
import { markOf, portsOf } from '../config/SceneSwitch';
import type { IptvItem } from '../config/SceneWorkConfig';
import { IPTV_NAME } from '../config/sceneDefaults';
import { sceneProgramKeyList } from '../sceneTables';
import { type Outcome, outcomeOf, Refused, readVlans, write } from './asking';
import { IPTV_MARK } from './initSmartSceneGwInfo';
import {
  freeGatewayPorts,
  type Member,
  type PortSituation,
  passOnSwitches,
  writeGatewayPorts,
  writeSwitchPorts,
} from './memberPorts';
import { deleteVlan, type VlanUser, writeVlanPool } from './vlanPools';
import { recordOf } from './vlanRecords';

const program = sceneProgramKeyList.iptv.key;

/** Changes which access points pass VLANs on by their own LAN port. The list is written whole: it is read afresh. */
const changePoints = async (network: NetworkRecord, edit: (points: PointVlan[]) => PointVlan[]): Promise<void> => {
  const sn = gatewaySnOf(network);
  const { success, code, msg, data = [] } = await inGroup(network, () => getSmartSceneApVlan(sn));
  if (!success) throw new Refused(msg, code);
  const points = edit(data);
  if (JSON.stringify(points) === JSON.stringify(data)) return;
  await write(network, (groupId) => configSmartSceneApVlan(groupId, sn, points, program));
};

/** Its VLAN goes last: as long as that is there, a try that broke off can be repeated. */
const closeIptv = async (network: NetworkRecord, item: Pick<IptvItem, 'vlan' | 'devSelected'>) => {
  const vlan = Number(item.vlan);
  const sn = gatewaySnOf(network);
  if (getNetworkType(network) === 'ovra') {
    const { vuPorts = [] } = item.devSelected.find(({ serialNumber }) => serialNumber === sn) ?? {};
    const places = vuPorts.flatMap((mark, place) => (mark === 1 ? [place] : []));
    await freeGatewayPorts(network, places, vlan, program);
    await changePoints(network, (points) => points.filter(({ vlanId }) => Number(vlanId) !== vlan));
  }
  const record = recordOf(await readVlans(network, true), vlan);
  const isDeleted = await deleteVlan(
    network,
    record && { ...record, gwDhcpPoolSn: record.gwDhcpPoolSn || sn },
    program,
  );
  return isDeleted ? I18n.t('NetSceneSmart.deleteSuccess') : undefined;
};

/** Ends television in the network. */
export const deleteSmartSceneIptv = (network: NetworkRecord, item: IptvItem): Promise<Outcome> =>
  outcomeOf(() => closeIptv(network, item));

/** Television is sent only to where it is watched. */
const guardSwitches = async (network: NetworkRecord, switches: PortSituation['loqDevList'] = [], mark: number) => {
  const chosen = switches.filter((one) => portsOf(one).some((port) => port.portSelectStatus === mark));
  const rows = chosen.map(({ serialNumber: sn }) => ({ sn, igmpSnoopingEnable: true }));
  if (rows.length) await write(network, (groupId) => configSmartSceneIgmpStatus(groupId, rows));
};

/**
 * Brings television into the network: by a port of the gateway and the access points, or by ports of switches behind a router
 * of command lines. A closed item ends it. `before`: as it was, if there was any.
 */
export const setSmartSceneIptv = (
  network: NetworkRecord,
  _fromNimbo: boolean,
  item: IptvItem,
  before: Partial<IptvItem> | undefined,
  { loqDevList = [], vuPortSelected = [] }: PortSituation,
  all: VlanUser[] = [],
): Promise<Outcome> =>
  outcomeOf(async () => {
    const old = before?.key ? before : undefined;
    if (!item.isOpen) return closeIptv(network, { ...item, ...old });
    const own = { ...item, workName: IPTV_NAME };
    await writeVlanPool(network, { item: own, before: old, all }, program, false);
    const vlan = Number(item.vlan);
    const vlanBefore = old?.vlan ? Number(old.vlan) : undefined;
    const member: Member = { mark: markOf(item), name: IPTV_NAME, vlan, vlanBefore };
    if (getNetworkType(network) !== 'ovra') {
      await writeSwitchPorts(network, loqDevList, member);
      await guardSwitches(network, loqDevList, member.mark);
      return undefined;
    }
    await writeGatewayPorts(network, vuPortSelected, { ...member, mark: IPTV_MARK }, program);
    await changePoints(network, (points) => {
      const isOurs = ({ applySn, vlanId }: PointVlan) =>
        item.kivSelected.includes(applySn) || Number(vlanId) === vlan || Number(vlanId) === vlanBefore;
      const chosen = item.kivSelected.map((applySn) => ({ applySn, vlanId: vlan, portId: '1', transmode: 'bridge' }));
      return [...points.filter((point) => !isOurs(point)), ...chosen];
    });
    if (item.kivSelected.length) await passOnSwitches(network, member);
    return undefined;
  });
