import { Refused } from '#/core/changes/ensureSuccess';
import { editStep, type Step } from '#/core/changes/runSteps';
import { makeChange, writeAndVerify } from '#/core/changes/writeAndVerify';
import { getGateway, isRepeatIPAddress, poolRange } from '#/core/helpers/ipv4';
import { createRandomMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf, withoutGateways } from '#/model/devices/gatewaySnOf';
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
import { lookAgain, readSceneSsids, readVlanPools, runAllSteps } from './asking';
import { recordOf, vlanRecordName } from './vlanRecords';

/** The part of a business that concerns its VLAN. Television has one, too. */
export type VlanUser = Pick<SceneBusinessItem, 'key' | 'keyId' | 'vlan' | 'workName' | 'ipRange' | 'isOpen'> &
  Partial<
    Pick<
      SceneBusinessItem,
      'workType' | 'wireCfg' | 'flowCfg' | 'canGotoOtherLan' | 'dhcpPosition' | 'dhcpPoolSn' | 'networkType'
    >
  >;

/** A business after and `before` a change. A new one has no `before`. */
type Edited<T extends VlanUser = VlanUser> = { item: T; before?: Partial<T>; all: VlanUser[] };

/** Returns the first and the last address that a business gives out. */
export const getItemStartEndIp = ({ ipRange }: { ipRange: IpRange }): { ipStart: string; ipEnd: string } => {
  const { first: ipStart, last: ipEnd } = poolRange(ipRange.ipaddr, ipRange.netMask, addressCountOf(ipRange));
  return { ipStart, ipEnd };
};

/** The other businesses that use a VLAN. */
export const usersOf = (
  vlan: string | undefined,
  { key }: Pick<VlanUser, 'key'>,
  allBusinesses: VlanUser[],
): VlanUser[] =>
  allBusinesses.filter(
    (otherBusiness) => otherBusiness.key !== key && otherBusiness.isOpen && `${otherBusiness.vlan}` === `${vlan}`,
  );

const limitedOf = ({ workType, workName, wireCfg, vlan, flowCfg }: VlanUser): Limited => ({
  name: (workType === 'wireless' && wireCfg?.ssidName) || workName,
  vlan,
  ...(workType === 'wireless' ? { wlanId: wireCfg?.wlanId, flowCfg } : { isWired: true }),
});

/** Whether what looks like a wired network is the VLAN that a failed attempt has added for this Wi-Fi. */
export const isOwnTry = ({ workType, workName, networkType }: VlanUser, { wireCfg }: VlanUser) =>
  workType === 'lineNet' && networkType === 'NO_USED' && workName === wifiVlanName(wireCfg?.ssidName ?? '');

/** Returns a business and the others in the form that the rules for limits take. */
export const limitedAs = (item: VlanUser, before: Partial<VlanUser> | undefined, allBusinesses: VlanUser[]) => ({
  pairs: [{ oldBusiness: before?.vlan ? limitedOf({ ...item, ...before }) : undefined, newBusiness: limitedOf(item) }],
  others: allBusinesses
    .filter((business) => business.isOpen && business.key !== item.key && !isOwnTry(business, item))
    .map(limitedOf),
});

/**
 * Adds an unnamed business to each VLAN that a business leaves and that isn't deleted: something must still
 * use it, such as television.
 */
const withUnnamed = (change: LimitChange): LimitChange => {
  const { pairs, nextSubnets: next, others } = change;
  const left = pairs.flatMap(({ oldBusiness, newBusiness }) =>
    oldBusiness && canonicalVlan(oldBusiness.vlan) !== canonicalVlan(newBusiness?.vlan ?? 0)
      ? canonicalVlan(oldBusiness.vlan)
      : [],
  );
  const unnamed = left.filter((vlan) => next.has(vlan)).map((vlan) => ({ name: '', vlan, isWired: true }));
  return { ...change, others: [...others, ...unnamed] };
};

/** Returns the change of a business that settings by address have to follow. */
export const businessChange = (
  { currentSubnets: current, nextSubnets: next }: Pick<LimitChange, 'currentSubnets' | 'nextSubnets'>,
  ...edit: Parameters<typeof limitedAs>
): LimitChange => withUnnamed({ currentSubnets: current, nextSubnets: next, ...limitedAs(...edit) });

/** The same for a deleted business. `ended`: the VLAN that is deleted with it. */
export const withoutUser = (
  item: VlanUser,
  allBusinesses: VlanUser[],
  vlans: VlanPool[],
  ended?: VlanPool,
): LimitChange =>
  withUnnamed({
    currentSubnets: addressesIn(vlans),
    nextSubnets: addressesIn(vlans.filter((vlan) => vlan !== ended)),
    pairs: [{ oldBusiness: limitedOf(item) }],
    others: limitedAs(item, undefined, allBusinesses).others,
  });

const otherUses = { wireless: ['WIRED', 'ALL'], lineNet: ['WIRELESS', 'ALL'] };

/**
 * Whether the record of a VLAN says that other kinds of businesses use it, too. The list of businesses doesn't show that: it has
 * wired VLANs with the same name only once, and lacks television.
 */
export const hasOtherUse = ({ networkType = '', desc }: VlanPool, { workType }: Pick<VlanUser, 'workType'>): boolean =>
  !!workType && (desc === IPTV_NAME || otherUses[workType].includes(networkType));

/** Whether another business is in the VLAN by now. `ownWifi`: the Wi-Fi that has yet to leave it. */
export const isTaken = async (
  network: NetworkRecord,
  { vlanId }: VlanPool,
  item: VlanUser,
  ownWifi?: VlanUser['wireCfg'],
): Promise<boolean> => {
  const [ssids, vlans] = await Promise.all([readSceneSsids(network), readVlanPools(network, true)]);
  const record = recordOf(vlans, vlanId);
  const isOwn = (ssid: SceneSsidConf) =>
    Number(ssid.wlanId) === Number(ownWifi?.wlanId) && ssid.ssidName === ownWifi?.ssidName;
  const isOthers = (ssid: SceneSsidConf) => Number(ssid.vlanId) === Number(vlanId) && !isOwn(ssid);
  return ssids.some(isOthers) || (!!record && hasOtherUse(record, item));
};

const bothSides = <Name extends string>(names: Name[]) =>
  (['gw', 'sw'] as const).flatMap((side) => names.map((name) => `${side}${name}` as const));
const addressFields = bothSides(['SviIpAddr', 'SviMask', 'DhcpIpStart', 'DhcpIpEnd']);
const poolFields: (keyof VlanPool)[] = ['dhcpPoolEnable', ...addressFields, ...bothSides(['Dns', 'DhcpPoolSn'])];

/** Returns the fields that are only written together: the addresses and what gives them out. */
const poolOf = (record: VlanPool) => Object.fromEntries(poolFields.map((name) => [name, record[name]]));
const hasAddressesOf = (currentVlanRecord: VlanPool | undefined, record: VlanPool) =>
  addressFields.every((name) => !record[name] || currentVlanRecord?.[name] === record[name]);
const hasOtherPool = (record: VlanPool, formerVlanRecord: VlanPool) =>
  poolFields.some((name) => record[name] !== undefined && record[name] !== formerVlanRecord[name]);

const vlanAt = (network: NetworkRecord, { vlanId }: VlanPool, program: string) => ({
  read: async () => recordOf(await readVlanPools(network, true), vlanId),
  write: (nextVlanRecord: VlanPool) =>
    atCloud(network, (groupId) => configSmartSceneVlanInfo(groupId, nextVlanRecord, program)),
});

/** Writes the record of a VLAN. What doesn't differ from `formerVlanRecord` stays as it is at that moment. */
const putting = (network: NetworkRecord, record: VlanPool, program: string, formerVlanRecord?: VlanPool): Step => {
  const { read, write } = vlanAt(network, record, program);
  const isRenamed = record.desc !== formerVlanRecord?.desc;
  const hasNewPool = !formerVlanRecord || hasOtherPool(record, formerVlanRecord);
  return {
    run: async () => {
      const currentVlanRecord = formerVlanRecord && (await read());
      await write({
        ...record,
        ...(currentVlanRecord && !isRenamed && { desc: currentVlanRecord.desc }),
        ...(currentVlanRecord && !hasNewPool && poolOf(currentVlanRecord)),
      });
    },
    isDone: async () => {
      const currentVlanRecord = await read();
      return (
        !!currentVlanRecord &&
        (!isRenamed || currentVlanRecord.desc === record.desc) &&
        (!hasNewPool || hasAddressesOf(currentVlanRecord, record))
      );
    },
  };
};

/**
 * Adds a VLAN. Two users may be offered the same free number at the same time, so it is read again after a moment. Throws if the
 * other user's VLAN is there.
 */
const claiming = (network: NetworkRecord, record: VlanPool, program: string): Step => {
  const { read, write } = vlanAt(network, record, program);
  const demandOwn = (currentVlanRecord?: VlanPool) => {
    if (!currentVlanRecord || currentVlanRecord.desc === record.desc) return;
    throw new Refused(I18n.t('NetSceneSmart.vlanTaken', { vlan: record.vlanId, name: currentVlanRecord.desc }));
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

/**
 * Restores `formerVlanRecord`, except for what another user has changed since. `made`: the record that was written, or
 * undefined if the VLAN was deleted.
 */
const restoring = (network: NetworkRecord, formerVlanRecord: VlanPool, program: string, made?: VlanPool): Step => {
  const { read, write } = vlanAt(network, formerVlanRecord, program);
  return editStep(
    { read, write: (nextVlanRecord = formerVlanRecord) => write(nextVlanRecord) },
    (currentVlanRecord = formerVlanRecord) => {
      const hasNewName = currentVlanRecord.desc === made?.desc;
      const hasNewPool = !!made && hasOtherPool(made, formerVlanRecord) && hasAddressesOf(currentVlanRecord, made);
      return {
        ...currentVlanRecord,
        ...(hasNewName && { desc: formerVlanRecord.desc }),
        ...(hasNewPool && poolOf(formerVlanRecord)),
      };
    },
  );
};

/**
 * Returns whether a VLAN has to stay. Called just before it is deleted: another business may have joined it since the change
 * began.
 */
type IsKept = (vlan: VlanPool) => Promise<boolean>;

const removing = (network: NetworkRecord, record: VlanPool, program: string, isKept: IsKept): Step => ({
  run: async () => {
    if (await isKept(record)) return;
    await atCloud(network, (groupId) => deleteSmartSceneVlanInfo(groupId, record, program));
  },
  isDone: async () => !recordOf(await readVlanPools(network, true), record.vlanId),
});

/** Returns the step that deletes a VLAN, or none if there is no such VLAN or it is the default one. */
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

/** Returns the address of the interface: its present one if that is in the range, else the first. */
const addressIn = ({ ipaddr, netMask }: IpRange, current: Interface[]): string => {
  const first = getGateway(ipaddr, netMask);
  const sameSubnet = current.find(
    ([address, mask]) => address && mask === netMask && getGateway(address, mask) === first,
  );
  return sameSubnet?.[0] ?? first;
};

/** Returns the name for a VLAN: that of its Wi-Fi, unless a wired network or television has given it theirs. */
const descFor = (item: VlanUser, currentVlanRecord?: VlanPool): string => {
  if (item.workType !== 'wireless') return item.workName;
  const ssidName = wifiVlanName(item.wireCfg?.ssidName || item.workName);
  return currentVlanRecord && hasOtherUse(currentVlanRecord, item)
    ? vlanRecordName([currentVlanRecord], currentVlanRecord.vlanId, ssidName)
    : ssidName;
};

const recordFor = (
  { item, hasPool }: { item: VlanUser; hasPool: boolean },
  { before, current: currentVlanRecord }: { before?: VlanPool; current?: VlanPool },
  servers: { gateway: string; pool: string },
): VlanPool => {
  const { ipRange, dhcpPosition = 'GW' } = item;
  const side = dhcpPosition === 'SW' ? 'sw' : 'gw';
  const current = [...interfacesOf(before), ...interfacesOf(currentVlanRecord)];
  const lastVlanRecord = before ?? currentVlanRecord;
  const sn = servers.pool || servers.gateway;
  const common: VlanPool = {
    vlanId: Number(item.vlan),
    desc: descFor(item, currentVlanRecord),
    vuxLanMac: ipRange.vuMac || createRandomMac(),
    isSysDef: item.keyId < udfineItemStartId,
    dhcpPoolEnable: hasPool && !!ipRange.ipaddr,
    [`${side}DhcpPoolSn`]: sn,
  };
  const other = side === 'sw' ? 'gwDhcpPoolSn' : 'swDhcpPoolSn';
  const former = before?.[other] || currentVlanRecord?.[other];
  if (former) common[other] = former;
  if (!ipRange.ipaddr) {
    const { gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask } = currentVlanRecord ?? before ?? {};
    return { ...common, gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask };
  }
  const address = addressIn(ipRange, current);
  const moved = current.find(([one]) => one && one !== address);
  const { ipStart: first, ipEnd } = getItemStartEndIp(item);
  const dns = dnsFor(lastVlanRecord?.[`${side}Dns`], lastVlanRecord?.[`${side}SviIpAddr`], address);
  return {
    ...common,
    ...dhcpFields(dhcpPosition, { address, netMask: ipRange.netMask, first, last: ipEnd, dns, sn }),
    ...(moved && { oldNetwork: moved.join(' ') }),
  };
};

/** Throws if the network can't take the VLAN. */
export const askForVlan = (network: NetworkRecord, { vlan }: Pick<VlanUser, 'vlan'>) =>
  atCloud(network, (groupId) => canAddVlanDhcp(groupId, [vlan]));

/**
 * Replaces a VLAN by one with the same addresses. The cloud doesn't allow both, so the old one is deleted first, and restored if
 * the new one is refused. `isDone` compares addresses, because the cloud still lists a deleted VLAN while a Wi-Fi uses it.
 */
const exchange = (
  network: NetworkRecord,
  old: VlanPool,
  nextVlanRecord: VlanPool,
  program: string,
  isKept: IsKept,
): Step => {
  const [former, there] = [old, nextVlanRecord].map((record) => putting(network, record, program)) as [Step, Step];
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

type PoolSteps = {
  /** Give a business its VLAN and addresses. */
  enter: Step[];
  /** Delete the VLAN that it leaves, unless another business uses that. */
  leave: Step[];
  /** The addresses of all VLANs before the change. */
  currentSubnets: Addresses;
  /** The same after it. */
  nextSubnets: Addresses;
};

export const poolSteps = async (
  network: NetworkRecord,
  { item, before, all }: Edited,
  program: string,
  hasPool = true,
): Promise<PoolSteps> => {
  const [servers, vlans] = await Promise.all([atCloud(network, getDhcpDeviceList), readVlanPools(network, true)]);
  const gateway = gatewaySnOf(network);
  const switches = withoutGateways(network, servers.data).map(({ serialNumber }) => serialNumber);
  const wanted = item.dhcpPosition === 'SW' ? switches : [gateway];
  const pool = item.dhcpPoolSn && (wanted.includes(item.dhcpPoolSn) || !switches.length) ? item.dhcpPoolSn : wanted[0];

  const isMoved = !!before?.key && `${before.vlan}` !== item.vlan;
  const old = before?.vlan ? recordOf(vlans, before.vlan) : undefined;
  const isLeft = isMoved && old && !usersOf(before?.vlan, item, all).length && !hasOtherUse(old, item);
  const remainingVlanRecord = isLeft ? old : undefined;
  const isKept = (vlan: VlanPool) => isTaken(network, vlan, item);
  const leave = vlanRemoval(network, remainingVlanRecord, program, isKept);
  const addresses = {
    currentSubnets: addressesIn(vlans),
    nextSubnets: addressesIn(vlans.filter((vlan) => vlan !== remainingVlanRecord)),
  };
  if (isDefaultVlan(Number(item.vlan))) return { enter: [], leave, ...addresses };

  const currentVlanRecord = recordOf(vlans, item.vlan);
  const record = recordFor(
    { item, hasPool },
    { before: old, current: currentVlanRecord },
    { gateway, pool: pool ?? '' },
  );
  for (const [vlan, range] of addressesIn([record])) addresses.nextSubnets.set(vlan, range);
  const isInTheWay = interfacesOf(remainingVlanRecord).some(([address = '', mask = '']) =>
    interfacesOf(record).some(([ownAddress = '', ownMask = '']) =>
      isRepeatIPAddress(ownAddress, ownMask, address, mask),
    ),
  );
  if (remainingVlanRecord && isInTheWay && leave.length) {
    const coming = putting(network, remainingVlanRecord, program);
    // Businesses that were in the new VLAN before get their addresses back first.
    const undo = currentVlanRecord
      ? { ...coming, run: () => runAllSteps([restoring(network, currentVlanRecord, program, record), coming]) }
      : exchange(network, record, remainingVlanRecord, program, isKept);
    const change = exchange(network, remainingVlanRecord, record, program, (vlan) =>
      isTaken(network, vlan, item, before?.wireCfg),
    );
    return { enter: [{ ...change, undo }], leave: [], ...addresses };
  }
  const entering = currentVlanRecord
    ? {
        ...putting(network, record, program, currentVlanRecord),
        undo: restoring(network, currentVlanRecord, program, record),
      }
    : { ...claiming(network, record, program), undo: removing(network, record, program, isKept) };
  return { enter: [entering], leave, ...addresses };
};
