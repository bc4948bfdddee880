import { Refused } from '#/core/changes/ensureSuccess';
import { editing, type Step } from '#/core/changes/runSteps';
import { makeChange, writeAndVerify } from '#/core/changes/writeAndVerify';
import { getGateway, isRepeatIPAddress, poolRange } from '#/core/helpers/ipv4';
import { createRandomMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { besideGateways, gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { canAddVlanDhcp } from '#/services/cloud/gateway';
import { getDhcpDeviceList, type VlanPool } from '#/services/cloud/smartScene';
import {
  configSmartSceneVlanInfo,
  deleteSmartSceneVlanInfo,
  type SceneSsidConf,
} from '#/services/cloud/smartSceneNetworks';
import { isDefaultVlan } from '../config/cloudVlans';
import type { IpRange, SceneBusinessItem } from '../config/SceneWorkConfig';
import { IPTV_NAME, udfineItemStartId, wifiVlanName } from '../config/sceneDefaults';
import { addressCountOf, dhcpFields, dnsFor } from '../needs/addresses';
import { type Addresses, addressesIn, canonicalVlan } from '../needs/limitRules';
import type { LimitChange, Limited } from '../needs/limitsAfter';
import { lookAgain, readSceneSsids, readVlanPools, takeAll } from './asking';
import { recordOf, vlanRecordName } from './vlanRecords';

/** The part of a business that has to do with its VLAN. Television has one, too. */
export type VlanUser = Pick<SceneBusinessItem, 'key' | 'keyId' | 'vlan' | 'workName' | 'ipRange' | 'isOpen'> &
  Partial<
    Pick<
      SceneBusinessItem,
      'workType' | 'wireCfg' | 'flowCfg' | 'canGotoOtherLan' | 'dhcpPosition' | 'dhcpPoolSn' | 'networkType'
    >
  >;

/** A business with how it was before; a new one was nothing. */
type Edited<T extends VlanUser = VlanUser> = { item: T; before?: Partial<T>; all: VlanUser[] };

/** The addresses that a business gives out, from its first one on. */
export const getItemStartEndIp = ({ ipRange }: { ipRange: IpRange }): { ipStart: string; ipEnd: string } => {
  const { first: ipStart, last: ipEnd } = poolRange(ipRange.ipaddr, ipRange.netMask, addressCountOf(ipRange));
  return { ipStart, ipEnd };
};

/** The other businesses that use a VLAN. */
export const usersOf = (vlan: string | undefined, { key }: Pick<VlanUser, 'key'>, all: VlanUser[]): VlanUser[] =>
  all.filter((other) => other.key !== key && other.isOpen && `${other.vlan}` === `${vlan}`);

const limitedOf = ({ workType, workName, wireCfg, vlan, flowCfg }: VlanUser): Limited => ({
  name: (workType === 'wireless' && wireCfg?.ssidName) || workName,
  vlan,
  ...(workType === 'wireless' ? { wlanId: wireCfg?.wlanId, flowCfg } : { isWired: true }),
});

/** Whether a VLAN, which looks like a network of cables, is what a try has left that broke off before the Wi-Fi was in it. */
export const isOwnTry = ({ workType, workName, networkType }: VlanUser, { wireCfg }: VlanUser) =>
  workType === 'lineNet' && networkType === 'NO_USED' && workName === wifiVlanName(wireCfg?.ssidName ?? '');

/** A business among the others, as their limits see it. One that is new was nothing. */
export const limitedAs = (item: VlanUser, before: Partial<VlanUser> | undefined, all: VlanUser[]) => ({
  pairs: [{ was: before?.vlan ? limitedOf({ ...item, ...before }) : undefined, is: limitedOf(item) }],
  others: all.filter((one) => one.isOpen && one.key !== item.key && !isOwnTry(one, item)).map(limitedOf),
});

/** Television, or what the list of businesses doesn't name, stays in the VLAN that somebody leaves: it would be gone otherwise. */
const withUnnamed = (change: LimitChange): LimitChange => {
  const { pairs, next, others } = change;
  const left = pairs.flatMap(({ was, is }) =>
    was && canonicalVlan(was.vlan) !== canonicalVlan(is?.vlan ?? 0) ? canonicalVlan(was.vlan) : [],
  );
  const unnamed = left.filter((vlan) => next.has(vlan)).map((vlan) => ({ name: '', vlan, isWired: true }));
  return { ...change, others: [...others, ...unnamed] };
};

/** What a business's form changes for all that goes by addresses. */
export const businessChange = (
  { now, next }: Pick<LimitChange, 'now' | 'next'>,
  ...edit: Parameters<typeof limitedAs>
): LimitChange => withUnnamed({ now, next, ...limitedAs(...edit) });

/** The same once it is deleted, with the VLAN that ends with it. */
export const withoutUser = (item: VlanUser, all: VlanUser[], vlans: VlanPool[], ended?: VlanPool): LimitChange =>
  withUnnamed({
    now: addressesIn(vlans),
    next: addressesIn(vlans.filter((vlan) => vlan !== ended)),
    pairs: [{ was: limitedOf(item) }],
    others: limitedAs(item, undefined, all).others,
  });

const otherUses = { wireless: ['WIRED', 'ALL'], lineNet: ['WIRELESS', 'ALL'] };

/**
 * Whether a VLAN, as its record says, is there for more than such businesses. Their list doesn't know all: wired VLANs of one
 * name are one there, and television is none.
 */
export const hasOtherUse = ({ networkType = '', desc }: VlanPool, { workType }: Pick<VlanUser, 'workType'>): boolean =>
  !!workType && (desc === IPTV_NAME || otherUses[workType].includes(networkType));

/** Whether somebody else is in the VLAN by now. `own`: the Wi-Fi that has yet to leave it. */
export const isTaken = async (
  network: NetworkRecord,
  { vlanId }: VlanPool,
  item: VlanUser,
  own?: VlanUser['wireCfg'],
): Promise<boolean> => {
  const [ssids, vlans] = await Promise.all([readSceneSsids(network), readVlanPools(network, true)]);
  const record = recordOf(vlans, vlanId);
  const isOwn = (one: SceneSsidConf) => Number(one.wlanId) === Number(own?.wlanId) && one.ssidName === own?.ssidName;
  const isOthers = (one: SceneSsidConf) => Number(one.vlanId) === Number(vlanId) && !isOwn(one);
  return ssids.some(isOthers) || (!!record && hasOtherUse(record, item));
};

const bothSides = (names: string[]) => ['gw', 'sw'].flatMap((side) => names.map((name) => `${side}${name}`));
const addressFields = bothSides(['SviIpAddr', 'SviMask', 'DhcpIpStart', 'DhcpIpEnd']);
const poolFields = ['dhcpPoolEnable', ...addressFields, ...bothSides(['Dns', 'DhcpPoolSn'])];

/** Its addresses and who gives them out belong together. */
const poolOf = (record: VlanPool) => Object.fromEntries(poolFields.map((name) => [name, record[name]]));
const hasAddressesOf = (now: VlanPool | undefined, record: VlanPool) =>
  addressFields.every((name) => !record[name] || now?.[name] === record[name]);
const hasOtherPool = (record: VlanPool, former: VlanPool) =>
  poolFields.some((name) => record[name] !== undefined && record[name] !== former[name]);

const vlanAt = (network: NetworkRecord, { vlanId }: VlanPool, program: string) => ({
  read: async () => recordOf(await readVlanPools(network, true), vlanId),
  write: (next: VlanPool) => atCloud(network, (groupId) => configSmartSceneVlanInfo(groupId, next, program)),
});

/** Writes what it has other than `former`; the rest is as it is by then. */
const putting = (network: NetworkRecord, record: VlanPool, program: string, former?: VlanPool): Step => {
  const { read, write } = vlanAt(network, record, program);
  const isNamed = record.desc !== former?.desc;
  const isMoved = !former || hasOtherPool(record, former);
  return {
    run: async () => {
      const now = former && (await read());
      await write({ ...record, ...(now && !isNamed && { desc: now.desc }), ...(now && !isMoved && poolOf(now)) });
    },
    isDone: async () => {
      const now = await read();
      return !!now && (!isNamed || now.desc === record.desc) && (!isMoved || hasAddressesOf(now, record));
    },
  };
};

/**
 * A VLAN that wasn't there. Two people are offered the same free number at once: whose VLAN isn't there a moment later has lost it,
 * and goes no further.
 */
const claiming = (network: NetworkRecord, record: VlanPool, program: string): Step => {
  const { read, write } = vlanAt(network, record, program);
  const demandOwn = (now?: VlanPool) => {
    if (!now || now.desc === record.desc) return;
    throw new Refused(I18n.t('NetSceneSmart.vlanTaken', { vlan: record.vlanId, name: now.desc }));
  };
  return {
    ...putting(network, record, program),
    run: async () => {
      demandOwn(await read());
      await write(record);
      demandOwn(await lookAgain(read));
    },
  };
};

/** Takes back what was made of `former`, but not what somebody else has made of it since. `made`: undefined when it was deleted. */
const restoring = (network: NetworkRecord, former: VlanPool, program: string, made?: VlanPool): Step => {
  const { read, write } = vlanAt(network, former, program);
  return editing({ read, write: (next = former) => write(next) }, (now = former) => {
    const isNamed = now.desc === made?.desc;
    const isMoved = !!made && hasOtherPool(made, former) && hasAddressesOf(now, made);
    return { ...now, ...(isNamed && { desc: former.desc }), ...(isMoved && poolOf(former)) };
  });
};

/** Asked just before a VLAN goes: somebody may have come since the change began. */
type IsKept = (vlan: VlanPool) => Promise<boolean>;

const removing = (network: NetworkRecord, record: VlanPool, program: string, isKept: IsKept): Step => ({
  run: async () => {
    if (await isKept(record)) return;
    await atCloud(network, (groupId) => deleteSmartSceneVlanInfo(groupId, record, program));
  },
  isDone: async () => !recordOf(await readVlanPools(network, true), record.vlanId),
});

/** What deletes a VLAN, if there is one. The default LAN stays, whoever has left it. */
export const vlanRemoval = (
  network: NetworkRecord,
  record: VlanPool | undefined,
  program: string,
  isKept: IsKept = async () => false,
): Step[] =>
  record && !isDefaultVlan(Number(record.vlanId))
    ? [{ ...removing(network, record, program, isKept), undo: restoring(network, record, program) }]
    : [];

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
  const ssidName = wifiVlanName(item.wireCfg?.ssidName || item.workName);
  return now && hasOtherUse(now, item) ? vlanRecordName([now], now.vlanId, ssidName) : ssidName;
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
  const sn = servers.pool || servers.gateway;
  const common: VlanPool = {
    vlanId: Number(item.vlan),
    desc: descFor(item, now),
    vuxLanMac: ipRange.vuMac || createRandomMac(),
    isSysDef: item.keyId < udfineItemStartId,
    dhcpPoolEnable: hasPool && !!ipRange.ipaddr,
    [`${side}DhcpPoolSn`]: sn,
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
  const { ipStart: first, ipEnd } = getItemStartEndIp(item);
  const dns = dnsFor(last?.[`${side}Dns`], last?.[`${side}SviIpAddr`], address);
  return {
    ...common,
    ...dhcpFields(dhcpPosition, { address, netMask: ipRange.netMask, first, last: ipEnd, dns, sn }),
    ...(moved && { oldNetwork: moved.join(' ') }),
  };
};

/** Fails when the network has no room for the VLAN. */
export const askForVlan = (network: NetworkRecord, { vlan }: Pick<VlanUser, 'vlan'>) =>
  atCloud(network, (groupId) => canAddVlanDhcp(groupId, [vlan]));

/**
 * Two VLANs with the same addresses can't stand together: one goes first, and comes back if the other one is refused. While a
 * Wi-Fi is in it the cloud tells of a VLAN that is gone, so only its addresses show whether it stands.
 */
const exchange = (network: NetworkRecord, old: VlanPool, next: VlanPool, program: string, isKept: IsKept): Step => {
  const [former, there] = [old, next].map((record) => putting(network, record, program)) as [Step, Step];
  const isGone = async () => !(await former.isDone?.());
  return {
    run: async () => {
      await makeChange(removing(network, old, program, isKept).run, isGone);
      try {
        await writeAndVerify(there.run, there.isDone);
      } catch (error) {
        if (error instanceof Refused) await writeAndVerify(former.run, former.isDone);
        throw error;
      }
    },
    isDone: there.isDone,
    isBegun: async () => !!(await there.isDone?.()) || isGone(),
  };
};

/**
 * What gives a business its VLAN and addresses (`enter`), and what takes away the VLAN that it leaves, unless somebody else
 * uses that one (`leave`). `now` and `next`: the addresses of all VLANs before and after that.
 */
type PoolSteps = { enter: Step[]; leave: Step[]; now: Addresses; next: Addresses };

export const poolSteps = async (
  network: NetworkRecord,
  { item, before, all }: Edited,
  program: string,
  hasPool = true,
): Promise<PoolSteps> => {
  const [servers, vlans] = await Promise.all([atCloud(network, getDhcpDeviceList), readVlanPools(network, true)]);
  const gateway = gatewaySnOf(network);
  const switches = besideGateways(network, servers.data).map(({ serialNumber }) => serialNumber);
  const wanted = item.dhcpPosition === 'SW' ? switches : [gateway];
  const pool = item.dhcpPoolSn && (wanted.includes(item.dhcpPoolSn) || !switches.length) ? item.dhcpPoolSn : wanted[0];

  const isMoved = !!before?.key && `${before.vlan}` !== item.vlan;
  const old = before?.vlan ? recordOf(vlans, before.vlan) : undefined;
  const isLeft = isMoved && old && !usersOf(before?.vlan, item, all).length && !hasOtherUse(old, item);
  const left = isLeft ? old : undefined;
  const isKept = (vlan: VlanPool) => isTaken(network, vlan, item);
  const leave = vlanRemoval(network, left, program, isKept);
  const addresses = { now: addressesIn(vlans), next: addressesIn(vlans.filter((vlan) => vlan !== left)) };
  if (isDefaultVlan(Number(item.vlan))) return { enter: [], leave, ...addresses };

  const now = recordOf(vlans, item.vlan);
  const record = recordFor({ item, hasPool }, { before: old, now }, { gateway, pool: pool ?? '' });
  for (const [vlan, range] of addressesIn([record])) addresses.next.set(vlan, range);
  const isInTheWay = interfacesOf(left).some(([address = '', mask = '']) =>
    interfacesOf(record).some(([own = '', ownMask = '']) => isRepeatIPAddress(own, ownMask, address, mask)),
  );
  if (left && isInTheWay && leave.length) {
    const coming = putting(network, left, program);
    // Others who were in the new VLAN already get their addresses back first.
    const undo = now
      ? { ...coming, run: () => takeAll([restoring(network, now, program, record), coming]) }
      : exchange(network, record, left, program, isKept);
    const change = exchange(network, left, record, program, (vlan) => isTaken(network, vlan, item, before?.wireCfg));
    return { enter: [{ ...change, undo }], leave: [], ...addresses };
  }
  const entering = now
    ? { ...putting(network, record, program, now), undo: restoring(network, now, program, record) }
    : { ...claiming(network, record, program), undo: removing(network, record, program, isKept) };
  return { enter: [entering], leave, ...addresses };
};
