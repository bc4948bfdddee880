import type { VlanPool } from '#/services/cloud/smartScene';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem, INNER_VLAN, IPTV_VLAN, udfineItemStartId } from './sceneDefaults';

/** Wi-Fis in one VLAN share its name. */
export const nameOfBusiness = ({ workType, wireCfg, workName }: SceneBusinessItem): string =>
  workType === 'wireless' ? wireCfg.ssidName : workName;

/** The number of the guests' Wi-Fi. */
export const GUESTS = 8;

/** The number of a new Wi-Fi: the first is the main one, 1, which no plan deletes; 8 is that of the guests. */
export const freeNumber = (taken: number[]): number => {
  let free = taken.length ? 2 : 1;
  while (free === GUESTS || taken.includes(free)) free++;
  return free;
};

/** A new business whose number, VLAN and addresses nobody has. A name with that number in it would mislead, too. */
export const initNewItem = (
  workType: SceneBusinessItem['workType'],
  wirelessList: SceneBusinessItem[],
  lineNetList: SceneBusinessItem[],
): SceneBusinessItem => {
  const others = [...wirelessList, ...lineNetList];
  const isTaken = (number: number) =>
    number === INNER_VLAN ||
    number === IPTV_VLAN ||
    others.some(
      (item) => item.keyId === number || item.vlan === `${number}` || nameOfBusiness(item).includes(`${number}`),
    );
  let keyId = udfineItemStartId;
  while (isTaken(keyId)) keyId++;

  const item = structuredClone(workType === 'wireless' ? defaultWireItem : defaultLineNetItem);
  return {
    ...item,
    keyId,
    key: `user_define_${workType}${keyId}`,
    isOpen: true,
    vlan: `${keyId}`,
    ipRange: { ...item.ipRange, ipaddr: `192.168.${keyId}.1` },
  };
};

/** Stand for the VLANs that there are, so that a new business gets none of their numbers. */
export const takenNumbers = (vlans: Pick<VlanPool, 'vlanId'>[]): SceneBusinessItem[] =>
  vlans.map(({ vlanId }) => ({ ...defaultLineNetItem, keyId: Number(vlanId), vlan: `${vlanId}` }));

/** The same for the networks 192.168.x that there are: a new business's number becomes a part of its address. */
const takenAddresses = (addresses: (string | undefined)[]) =>
  addresses.flatMap((address) => {
    const [, third] = /^192\.168\.(\d+)\./.exec(address ?? '') ?? [];
    return third ? [{ vlanId: Number(third) }] : [];
  });

export type Around = {
  wirelessList: SceneBusinessItem[];
  lineNetList: SceneBusinessItem[];
  /** All that the devices have, also those that are no business. */
  vlans: VlanPool[];
  /** Those of the Internet lines, where the cloud has told. */
  wanVlanList?: { vlanId: number }[];
};

/** A new business with a VLAN and addresses that nobody in the network has. */
export const newItemBeside = (
  workType: SceneBusinessItem['workType'],
  { wirelessList, lineNetList, vlans, wanVlanList = [] }: Around,
): SceneBusinessItem => {
  const inUse = [...wirelessList, ...lineNetList].filter(({ isOpen, vlan }) => isOpen && vlan !== '1');
  const addresses = takenAddresses([
    ...vlans.flatMap(({ gwSviIpAddr, swSviIpAddr }) => [gwSviIpAddr, swSviIpAddr]),
    ...inUse.map(({ ipRange }) => ipRange.ipaddr),
  ]);
  const taken = takenNumbers([...vlans, ...wanVlanList, ...addresses]);
  return initNewItem(workType, wirelessList, [...lineNetList, ...taken]);
};

/** The default VLAN has its own addresses. A Wi-Fi that leaves it is offered some that nobody has. */
export const withOwnRange = (item: SceneBusinessItem, around: Around): SceneBusinessItem =>
  item.vlan === '1' ? { ...item, ipRange: newItemBeside(item.workType, around).ipRange } : item;
