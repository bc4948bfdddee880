import { cacuIpNum } from '#/core/helpers/ipv4';
import { atCloud, atCloudIfSupported } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandDocument } from '#/services/cloud/cloudCall';
import { getSmartSceneIptvConfig } from '#/services/cloud/smartSceneNetworks';
import { getSmartSceneIgmpStatus, type SwitchIgmp } from '#/services/cloud/smartScenePorts';
import { isLedByRouter } from '../config/getNetworkType';
import type { IptvItem } from '../config/SceneWorkConfig';
import { allSceneConfig } from '../config/sceneDefaults';
import { markedGatewayFor, readPortVlans } from './gatewayMarks';
import { hasSwitches } from './getSmartSceneLineNetList';
import { positionOf, transSceneIpConfig } from './vlanRecords';

const IPTV_MASK = '255.255.255.252';

/** The defaults of television. */
export const createTelevision = (): IptvItem => {
  const item = allSceneConfig.defaultApplications.find(
    (application): application is IptvItem => application.key === 'iptv',
  ) as IptvItem;
  const ipRange = { ...item.ipRange, ipaddr: '211.211.211.210', netMask: IPTV_MASK, ipNum: `${cacuIpNum(IPTV_MASK)}` };
  return { ...structuredClone(item), enable: true, ipRange };
};

/** Whether all switches with television send it only to ports where it is watched. */
const isFiltered = (switches: SwitchIgmp[], televisionSns: string[]) =>
  switches.length > 0 &&
  switches.every(({ sn, igmpSnoopingEnable }) => televisionSns.includes(sn) && igmpSnoopingEnable);

type SmartIptv = IptvItem & { dhcpPosition?: 'GW' | 'SW'; dhcpPoolSn?: string };

/**
 * Reads from the cloud how television is set up in the network: its VLAN, its addresses, and the access points, gateway
 * ports or switches that carry it. If the network has no television, returns the defaults, which are switched off.
 * Throws if it can't be read.
 */
export const getSmartSceneIptvInfo = async (network: NetworkRecord, _fromNimbo = true): Promise<SmartIptv> => {
  const item = createTelevision();
  const { data } = await atCloud(network, (groupId) => getSmartSceneIptvConfig(groupId, item.workName));
  // Null is a valid answer, a missing field isn't.
  const { vlanDhcp: record, apLanVlans } = demandDocument(data === null ? {} : data);
  if (!record) return item;
  const gatewaySn = gatewaySnOf(network);
  const vlan = `${record.vlanId ?? ''}`;
  const television: SmartIptv = {
    ...item,
    isOpen: !!vlan,
    vlan,
    lineNetCfg: { hasSelectOnePort: true },
    dhcpPosition: positionOf(record),
    dhcpPoolSn: record.swDhcpPoolSn || record.gwDhcpPoolSn || gatewaySn,
    ipRange: transSceneIpConfig([record], { ...item, vlan }),
  };

  const isAtGateway = !isLedByRouter(network);
  const { swPortVlanSns = [] } = record;
  // All of them may be offline.
  if (!isAtGateway && (hasSwitches(network) || swPortVlanSns.length)) {
    const filters = await atCloudIfSupported(network, getSmartSceneIgmpStatus);
    return {
      ...television,
      devSelected: swPortVlanSns.map((serialNumber) => ({ serialNumber })),
      isOpenIgmp: isFiltered(filters.data ?? [], swPortVlanSns),
    };
  }
  const portTable = isAtGateway && gatewaySn ? await readPortVlans(network, gatewaySn) : [];
  return {
    ...television,
    kivSelected: (apLanVlans ?? []).map(({ applySn }) => applySn).filter(Boolean),
    devSelected: [markedGatewayFor(portTable, Number(vlan), gatewaySn)],
    isOpenIgmp: false,
  };
};
