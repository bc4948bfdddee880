import type { Step } from '#/core/changes/runSteps';
import { addLeftText, type ReportedStep } from '#/core/changes/runStepsAndReport';
import { getGateway, isRepeatIPAddress, poolRange } from '#/core/helpers/ipv4';
import { createRandomMac } from '#/core/helpers/mac';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf, withoutGateways } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { canAddVlanDhcp } from '#/services/cloud/gateway';
import { getDhcpDeviceList, type VlanPool } from '#/services/cloud/smartScene';
import { isDefaultVlan } from '../config/cloudVlans';
import type { IpRange } from '../config/SceneWorkConfig';
import { udfineItemStartId, wifiVlanName } from '../config/sceneDefaults';
import { addressCountOf, dhcpFieldsFor, dnsFor } from '../needs/addresses';
import { type Addresses, addressesIn } from '../needs/limitRules';
import { readVlanPools } from './asking';
import { type BusinessInVlan, hasOtherUse, otherBusinessesIn } from './businessesInVlans';
import { recordOf, vlanRecordName } from './vlanRecords';
import { addVlanStep, changeVlanStep, deleteVlanSteps } from './vlanSteps';

// Gives a business its VLAN and addresses.

/** Returns the first and the last address that a business gives out. */
export const getItemStartEndIp = ({ ipRange }: { ipRange: IpRange }): { ipStart: string; ipEnd: string } => {
  const { first: ipStart, last: ipEnd } = poolRange(ipRange.ipaddr, ipRange.netMask, addressCountOf(ipRange));
  return { ipStart, ipEnd };
};

/** Throws if the network can't take the VLAN. */
export const demandVlan = (network: NetworkRecord, { vlan }: Pick<BusinessInVlan, 'vlan'>) =>
  atCloud(network, (groupId) => canAddVlanDhcp(groupId, [vlan]));

/** An address of a gateway or switch in a VLAN. */
type Interface = { address: string; mask?: string };

const interfacesOf = ({ gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask }: Partial<VlanPool> = {}): Interface[] =>
  [
    { address: gwSviIpAddr ?? '', mask: gwSviMask },
    { address: swSviIpAddr ?? '', mask: swSviMask },
  ].filter(({ address }) => address);

const haveSharedAddresses = (record: VlanPool, otherRecord: VlanPool) =>
  interfacesOf(record).some(({ address, mask = '' }) =>
    interfacesOf(otherRecord).some((otherInterface) =>
      isRepeatIPAddress(address, mask, otherInterface.address, otherInterface.mask ?? ''),
    ),
  );

/** Returns the name for a VLAN: that of its Wi-Fi, unless a wired network or television has given it theirs. */
const nameFor = (business: BusinessInVlan, currentRecord?: VlanPool): string => {
  if (business.workType !== 'wireless') return business.workName;
  const wifiName = wifiVlanName(business.wireCfg?.ssidName || business.workName);
  return currentRecord && hasOtherUse(currentRecord, business)
    ? vlanRecordName([currentRecord], currentRecord.vlanId, wifiName)
    : wifiName;
};

type ExistingRecords = {
  /** The VLAN that the business has now. */
  oldRecord?: VlanPool;
  /** The VLAN that has its new number already. */
  currentRecord?: VlanPool;
};

/**
 * Returns the fields of a VLAN's record that hold its addresses: the range for the clients of a Wi-Fi or wired network
 * (`business`), and the address of the device (`sn`) that is their DHCP server. This device keeps its present address
 * if that lies in the same subnet.
 */
const addressFieldsFor = (business: BusinessInVlan, sn: string, { oldRecord, currentRecord }: ExistingRecords) => {
  const { ipRange, dhcpPosition = 'GW' } = business;
  const { netMask } = ipRange;
  const firstAddress = getGateway(ipRange.ipaddr, netMask);
  const interfaces = [...interfacesOf(oldRecord), ...interfacesOf(currentRecord)];
  // An interface that is in the range already keeps its address.
  const isInRange = ({ address, mask }: Interface) => mask === netMask && getGateway(address, mask) === firstAddress;
  const address = interfaces.find(isInRange)?.address ?? firstAddress;
  // The cloud has to know which address an interface had before.
  const movedInterface = interfaces.find((oldInterface) => oldInterface.address !== address);

  const { gwDns, gwSviIpAddr, swDns, swSviIpAddr } = oldRecord ?? currentRecord ?? {};
  const dns = dhcpPosition === 'SW' ? dnsFor(swDns, swSviIpAddr, address) : dnsFor(gwDns, gwSviIpAddr, address);
  const { ipStart: first, ipEnd: last } = getItemStartEndIp(business);
  return {
    ...dhcpFieldsFor(dhcpPosition, { address, netMask, first, last, dns, sn }),
    ...(movedInterface &&
      ({ oldNetwork: `${movedInterface.address} ${movedInterface.mask ?? ''}` } satisfies Partial<VlanPool>)),
  };
};

/**
 * Returns the record of the VLAN in which a Wi-Fi or wired network is to be, with its name and addresses. `hasPool`: a
 * device of the project gives out the addresses. `sn`: that device.
 */
const recordFor = (business: BusinessInVlan, hasPool: boolean, sn: string, records: ExistingRecords): VlanPool => {
  const { oldRecord, currentRecord } = records;
  const { ipRange, dhcpPosition } = business;
  const [snField, otherSnField] =
    dhcpPosition === 'SW' ? (['swDhcpPoolSn', 'gwDhcpPoolSn'] as const) : (['gwDhcpPoolSn', 'swDhcpPoolSn'] as const);
  // If the other device has given out the addresses until now, the cloud needs its number, too, to make it stop.
  const otherSn = oldRecord?.[otherSnField] || currentRecord?.[otherSnField];
  const record: VlanPool = {
    vlanId: Number(business.vlan),
    desc: nameFor(business, currentRecord),
    vuxLanMac: ipRange.vuMac || createRandomMac(),
    isSysDef: business.keyId < udfineItemStartId,
    dhcpPoolEnable: hasPool && !!ipRange.ipaddr,
    [snField]: sn,
    ...(otherSn && { [otherSnField]: otherSn }),
  };
  if (ipRange.ipaddr) return { ...record, ...addressFieldsFor(business, sn, records) };
  const { gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask } = currentRecord ?? oldRecord ?? {};
  return { ...record, gwSviIpAddr, gwSviMask, swSviIpAddr, swSviMask };
};

/**
 * Returns the serial number of the device that gives out a business's addresses. `servers`: all devices that can do so.
 */
const serverFor = (
  network: NetworkRecord,
  { dhcpPosition, dhcpPoolSn }: BusinessInVlan,
  servers: { serialNumber: string }[] | undefined,
): string => {
  const gateway = gatewaySnOf(network);
  const switches = withoutGateways(network, servers).map(({ serialNumber }) => serialNumber);
  const possibleServers = dhcpPosition === 'SW' ? switches : [gateway];
  const isPossible = !!dhcpPoolSn && (possibleServers.includes(dhcpPoolSn) || !switches.length);
  return (isPossible ? dhcpPoolSn : possibleServers[0]) || gateway;
};

/** A business before and after a change, among all of the network. A new one has no `oldBusiness`. */
type BusinessEdit = {
  newBusiness: BusinessInVlan;
  oldBusiness?: Partial<BusinessInVlan>;
  allBusinesses: BusinessInVlan[];
};

/** Returns the VLAN that a business leaves, or undefined if it stays there or another business uses the VLAN, too. */
const endedVlanOf = (
  vlans: VlanPool[],
  { newBusiness, oldBusiness, allBusinesses }: BusinessEdit,
): VlanPool | undefined => {
  const isMoved = !!oldBusiness?.key && `${oldBusiness.vlan}` !== newBusiness.vlan;
  const oldRecord = isMoved && oldBusiness.vlan ? recordOf(vlans, oldBusiness.vlan) : undefined;
  const isUsed =
    !!oldRecord &&
    (otherBusinessesIn(oldBusiness?.vlan, newBusiness, allBusinesses).length > 0 ||
      hasOtherUse(oldRecord, newBusiness));
  return isUsed ? undefined : oldRecord;
};

type PoolSteps = {
  /** Set up the VLAN of a business. */
  enter: Step[];
  /** Delete the VLAN that it leaves, unless another business uses that. The new one may get its addresses then. */
  leave: ReportedStep[];
  /** The addresses of all VLANs before the change. */
  currentSubnets: Addresses;
  /** The same after it. */
  nextSubnets: Addresses;
};

/**
 * Returns the steps that set up the VLAN and addresses of a Wi-Fi or wired network (`enter`), and those that delete the
 * VLAN that it leaves (`leave`), if nothing else uses it. Also returns the addresses of all VLANs before and after.
 * `program`: the programme on the project's page for which this is done. `hasPool`: a device of the project gives out
 * the addresses.
 */
export const joinVlanSteps = async (
  network: NetworkRecord,
  edit: BusinessEdit,
  program: string,
  hasPool = true,
): Promise<PoolSteps> => {
  const { newBusiness, oldBusiness } = edit;
  const [servers, vlans] = await Promise.all([atCloud(network, getDhcpDeviceList), readVlanPools(network, true)]);
  const endedRecord = endedVlanOf(vlans, edit);
  const leave = deleteVlanSteps(network, endedRecord, program);
  const currentSubnets = addressesIn(vlans);
  const remainingVlans = vlans.filter((vlan) => vlan !== endedRecord);
  if (isDefaultVlan(Number(newBusiness.vlan))) {
    return { enter: [], leave, currentSubnets, nextSubnets: addressesIn(remainingVlans) };
  }

  const currentRecord = recordOf(vlans, newBusiness.vlan);
  const oldRecord = oldBusiness?.vlan ? recordOf(vlans, oldBusiness.vlan) : undefined;
  const sn = serverFor(network, newBusiness, servers.data);
  const newRecord = recordFor(newBusiness, hasPool, sn, { oldRecord, currentRecord });
  const nextSubnets = new Map([...addressesIn(remainingVlans), ...addressesIn([newRecord])]);

  // Two VLANs can't have the same addresses: the new one gets them, and its name, once the old one is deleted.
  if (endedRecord && leave.length && haveSharedAddresses(newRecord, endedRecord)) {
    const { vlanId, vuxLanMac, isSysDef, gwDhcpPoolSn, swDhcpPoolSn } = newRecord;
    const emptyRecord: VlanPool = currentRecord ?? {
      vlanId,
      desc: `VLAN ${vlanId}`,
      vuxLanMac,
      isSysDef,
      dhcpPoolEnable: false,
      gwDhcpPoolSn,
      swDhcpPoolSn,
    };
    const enter = currentRecord ? [] : [addVlanStep(network, emptyRecord, program)];
    const takeAddresses = changeVlanStep(network, newRecord, emptyRecord, program);
    const leaveWithAddresses = addLeftText('NetSceneSmart.addressesStay', [...leave, takeAddresses]);
    return { enter, leave: leaveWithAddresses, currentSubnets, nextSubnets };
  }
  const enterStep = currentRecord
    ? changeVlanStep(network, newRecord, currentRecord, program)
    : addVlanStep(network, newRecord, program);
  return { enter: [enterStep], leave, currentSubnets, nextSubnets };
};
