import { cacuStartEndIpNum, getGateway, isRepeatIPAddress, poolRange } from '#/core/helpers/ipv4';
import { createRandomMac } from '#/core/helpers/mac';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { canAddVlanDhcp } from '#/services/cloud/gateway';
import { getDhcpDeviceList, type VlanPool } from '#/services/cloud/smartScene';
import { configSmartSceneVlanInfo, deleteSmartSceneVlanInfo } from '#/services/cloud/smartSceneNetworks';
import { isDefaultVlan } from '../config/cloudVlans';
import { dnsFor } from '../config/pushRows';
import type { IpRange, SceneBusinessItem } from '../config/SceneWorkConfig';
import { IPTV_NAME, udfineItemStartId } from '../config/sceneDefaults';
import { demand, readVlans, write } from './asking';
import { nameOf, recordOf } from './vlanRecords';

/** The part of a business that has to do with its VLAN. Television has one, too. */
export type VlanUser = Pick<SceneBusinessItem, 'key' | 'keyId' | 'vlan' | 'workName' | 'ipRange' | 'isOpen'> &
  Partial<Pick<SceneBusinessItem, 'workType' | 'wireCfg' | 'dhcpPosition' | 'dhcpPoolSn'>>;

/** A business with how it was before; a new one was nothing. */
type Edited<T extends VlanUser = VlanUser> = { item: T; before?: Partial<T>; all: VlanUser[] };

/** The addresses that a business gives out, from its first one on. */
export const getItemStartEndIp = ({ ipRange }: { ipRange: IpRange }): { ipStart: string; ipEnd: string } => {
  const { ipaddr, netMask, ipNum } = ipRange;
  const ahead = cacuStartEndIpNum(getGateway(ipaddr, netMask), ipaddr) - 1;
  return { ipStart: ipaddr, ipEnd: poolRange(ipaddr, netMask, ahead + Number(ipNum)).last };
};

/** The other businesses that use a VLAN. */
export const usersOf = (vlan: string | undefined, { key }: Pick<VlanUser, 'key'>, all: VlanUser[]): VlanUser[] =>
  all.filter((other) => other.key !== key && other.isOpen && `${other.vlan}` === `${vlan}`);

const otherUses = { wireless: ['WIRED', 'ALL'], lineNet: ['WIRELESS', 'ALL'] };

/**
 * Whether a VLAN, as its record says, is there for more than such businesses. Their list doesn't know all: wired VLANs of one
 * name are one there, and television is none.
 */
export const hasOtherUse = ({ networkType = '', desc }: VlanPool, { workType }: Pick<VlanUser, 'workType'>): boolean =>
  !!workType && (desc === IPTV_NAME || otherUses[workType].includes(networkType));

const isGone = (network: NetworkRecord, vlan: number) => async () => !recordOf(await readVlans(network, true), vlan);

/** The default LAN stays, whoever has left it. Whether there was anything to delete. */
export const deleteVlan = async (
  network: NetworkRecord,
  record: VlanPool | undefined,
  program: string,
): Promise<boolean> => {
  if (!record || isDefaultVlan(Number(record.vlanId))) return false;
  const { vlanId } = record;
  await write(
    network,
    (groupId) => deleteSmartSceneVlanInfo(groupId, record, program),
    isGone(network, Number(vlanId)),
  );
  return true;
};

type Interface = [address?: string, mask?: string];

const interfacesOf = (record?: VlanPool): Interface[] => [
  [record?.gwSviIpAddr, record?.gwSviMask],
  [record?.swSviIpAddr, record?.swSviMask],
];

/** An interface that is in the range already stays where it is. */
const addressIn = ({ ipaddr, netMask }: IpRange, present: Interface[]): string => {
  const first = getGateway(ipaddr, netMask);
  const own = present.find(([address, mask]) => address && mask === netMask && getGateway(address, mask) === first);
  return own?.[0] ?? first;
};

/** A VLAN has the name of its Wi-Fi, unless cables or television have given it theirs. */
const descFor = (item: VlanUser, now?: VlanPool): string => {
  if (item.workType !== 'wireless') return item.workName;
  const name = item.wireCfg?.ssidName || item.workName;
  // By its bare name television is known.
  const ssidName = name === IPTV_NAME ? `${name} Wi-Fi` : name;
  return now && hasOtherUse(now, item) ? nameOf([now], now.vlanId, ssidName) : ssidName;
};

const recordFor = (
  { item, hasPool }: { item: VlanUser; hasPool: boolean },
  { before, now }: { before?: VlanPool; now?: VlanPool },
  servers: { gateway: string; pool: string },
): VlanPool => {
  const { ipRange, dhcpPosition = 'GW' } = item;
  const side = dhcpPosition === 'SW' ? 'sw' : 'gw';
  const present = [...interfacesOf(before), ...interfacesOf(now)];
  const last = before ?? now;
  const common: VlanPool = {
    vlanId: Number(item.vlan),
    desc: descFor(item, now),
    vuxLanMac: ipRange.vuMac || createRandomMac(),
    isSysDef: item.keyId < udfineItemStartId,
    dhcpPoolEnable: hasPool && !!ipRange.ipaddr,
    [`${side}DhcpPoolSn`]: servers.pool || servers.gateway,
  };
  const other = side === 'sw' ? 'gwDhcpPoolSn' : 'swDhcpPoolSn';
  const former = before?.[other] || now?.[other];
  if (former) common[other] = former;
  if (!ipRange.ipaddr) {
    const { gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask } = now ?? before ?? {};
    return { ...common, gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask };
  }
  const address = addressIn(ipRange, present);
  const moved = present.find(([one]) => one && one !== address);
  const { ipStart, ipEnd } = getItemStartEndIp(item);
  return {
    ...common,
    [`${side}SviIpAddr`]: address,
    [`${side}SviMask`]: ipRange.netMask,
    [`${side}DhcpIpStart`]: ipStart,
    [`${side}DhcpIpEnd`]: ipEnd,
    [`${side}Dns`]: dnsFor(last?.[`${side}Dns`], last?.[`${side}SviIpAddr`], address),
    ...(moved && { oldNetwork: moved.join(' ') }),
  };
};

const fields = ['SviIpAddr', 'SviMask', 'DhcpIpStart', 'DhcpIpEnd'].flatMap((name) => [`gw${name}`, `sw${name}`]);

const isWritten = (network: NetworkRecord, record: VlanPool) => async () => {
  const now = recordOf(await readVlans(network, true), record.vlanId);
  return !!now && now.desc === record.desc && fields.every((name) => !record[name] || now[name] === record[name]);
};

/** Fails when the network has no room for the VLAN. */
export const askForVlan = (network: NetworkRecord, { vlan }: Pick<VlanUser, 'vlan'>) =>
  demand(network, (groupId) => canAddVlanDhcp(groupId, [vlan]));

/** Gives a business its VLAN and addresses, and takes away the VLAN that it leaves, unless somebody else uses that one. */
export const putVlanPool = async (
  network: NetworkRecord,
  { item, before, all }: Edited,
  program: string,
  hasPool = true,
): Promise<void> => {
  const [servers, vlans] = await Promise.all([demand(network, getDhcpDeviceList), readVlans(network, true)]);
  const gateway = gatewaySnOf(network);
  const switches = (servers.data ?? []).map(({ serialNumber }) => serialNumber).filter((sn) => sn !== gateway);
  const wanted = item.dhcpPosition === 'SW' ? switches : [gateway];
  const pool = item.dhcpPoolSn && (wanted.includes(item.dhcpPoolSn) || !switches.length) ? item.dhcpPoolSn : wanted[0];

  const isMoved = !!before?.key && `${before.vlan}` !== item.vlan;
  const old = before?.vlan ? recordOf(vlans, before.vlan) : undefined;
  const isLeft = isMoved && old && !usersOf(before?.vlan, item, all).length && !hasOtherUse(old, item);
  const left = isLeft ? old : undefined;
  if (isDefaultVlan(Number(item.vlan))) {
    await deleteVlan(network, left, program);
    return;
  }
  const known = { before: old, now: recordOf(vlans, item.vlan) };
  const record = recordFor({ item, hasPool }, known, { gateway, pool: pool ?? '' });
  const isInTheWay = interfacesOf(left).some(([address = '', mask = '']) =>
    interfacesOf(record).some(([own = '', ownMask = '']) => isRepeatIPAddress(own, ownMask, address, mask)),
  );
  const put = (one: VlanPool) =>
    write(network, (groupId) => configSmartSceneVlanInfo(groupId, one, program), isWritten(network, one));

  const isCleared = isInTheWay && (await deleteVlan(network, left, program));
  try {
    await put(record);
  } catch (error) {
    if (isCleared && left) await put(left).catch((reason) => console.log('the VLAN before is gone', reason));
    throw error;
  }
  if (!isCleared) await deleteVlan(network, left, program);
};

export const writeVlanPool = async (
  network: NetworkRecord,
  edited: Edited,
  program: string,
  hasPool = true,
): Promise<void> => {
  await askForVlan(network, edited.item);
  await putVlanPool(network, edited, program, hasPool);
};
