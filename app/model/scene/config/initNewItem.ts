import { I18n } from '#/core/text/I18n';
import type { VlanPool } from '#/services/cloud/smartScene';
import type { IptvItem, SceneApplicationItem, SceneBusinessItem } from './SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem, INNER_VLAN, IPTV_VLAN, udfineItemStartId } from './sceneDefaults';

/**
 * Returns the name of a business. Wi-Fis go by their own, because `workName` is that of the VLAN, which they may share.
 */
export const nameOfBusiness = (business: SceneBusinessItem | SceneApplicationItem): string =>
  'workType' in business && business.workType === 'wireless' ? business.wireCfg.ssidName : business.workName;

/**
 * Whether the plan goes on offering a Wi-Fi or wired network after it has been deleted: the guests' Wi-Fi, and the wired
 * networks that belong to the scene.
 */
export const staysOnOffer = ({ workType, key, keyId }: SceneBusinessItem): boolean =>
  workType === 'wireless' ? key === 'guestWire' : keyId < udfineItemStartId;

/** Returns the name of a VLAN that a Wi-Fi or wired network has until the user names it. */
export const unnamedVlan = (workType: SceneBusinessItem['workType'], vlanEn: string | number): string =>
  I18n.t(`pageSceneConfig.${workType === 'wireless' ? 'unnamedWirelessNet' : 'unnamedWiredNet'}`, { vlanEn });

/** Returns a Wi-Fi, wired network or television with another VLAN. A name that was made from the old one follows. */
export const withVlan = <T extends SceneBusinessItem | IptvItem>(business: T, vlan: string): T => {
  const isUnnamed = 'workType' in business && business.workName === unnamedVlan(business.workType, business.vlan);
  return { ...business, vlan, ...(isUnnamed && { workName: unnamedVlan(business.workType, vlan) }) };
};

/** The number of the guests' Wi-Fi. */
export const GUEST_WLAN_ID = 8;

/**
 * Returns the default settings for a new Wi-Fi or wired network, with a number that is free as its id, VLAN and
 * address. Numbers in the names of the others are skipped, too: they would mislead.
 */
export const initNewItem = (
  workType: SceneBusinessItem['workType'],
  wirelessList: SceneBusinessItem[],
  lineNetList: SceneBusinessItem[],
): SceneBusinessItem => {
  const otherBusinesses = [...wirelessList, ...lineNetList];
  const hasNumber = (business: SceneBusinessItem, number: number) =>
    business.keyId === number || business.vlan === `${number}` || nameOfBusiness(business).includes(`${number}`);
  const isTaken = (number: number) =>
    [INNER_VLAN, IPTV_VLAN].includes(number) || otherBusinesses.some((business) => hasNumber(business, number));
  let freeId = udfineItemStartId;
  while (isTaken(freeId)) freeId++;

  const item = structuredClone(workType === 'wireless' ? defaultWireItem : defaultLineNetItem);
  return {
    ...item,
    keyId: freeId,
    key: `user_define_${workType}${freeId}`,
    isOpen: true,
    vlan: `${freeId}`,
    ipRange: { ...item.ipRange, ipaddr: `192.168.${freeId}.1` },
  };
};

/** Returns placeholders for existing VLANs, so that a new business gets none of their numbers. */
export const placeholdersFor = (vlans: Pick<VlanPool, 'vlanId'>[]): SceneBusinessItem[] =>
  vlans.map(({ vlanId }) => ({ ...defaultLineNetItem, keyId: Number(vlanId), vlan: `${vlanId}` }));

/**
 * Returns the numbers x of existing networks 192.168.x, as VLANs to skip: the number of a new business
 * becomes a part of its address.
 */
const vlansToSkipFor = (addresses: (string | undefined)[]) =>
  addresses.flatMap((address) => {
    const [, third] = /^192\.168\.(\d+)\./.exec(address ?? '') ?? [];
    return third ? [{ vlanId: Number(third) }] : [];
  });

/** What a network has already. A new business gets none of these numbers and addresses. */
export type ExistingBusinesses = {
  wirelessList: SceneBusinessItem[];
  lineNetList: SceneBusinessItem[];
  /** All VLANs of the devices, including those of no business. */
  vlans: VlanPool[];
  /** The VLANs of the Internet lines, if the cloud has told them. */
  wanVlanList?: { vlanId: number }[];
};

/** Returns a new business with a VLAN and addresses that are unused in the network. */
export const newItemBeside = (
  workType: SceneBusinessItem['workType'],
  { wirelessList, lineNetList, vlans, wanVlanList = [] }: ExistingBusinesses,
): SceneBusinessItem => {
  const activeBusinesses = [...wirelessList, ...lineNetList].filter(({ isOpen, vlan }) => isOpen && vlan !== '1');
  const vlansToSkip = vlansToSkipFor([
    ...vlans.flatMap(({ gwSviIpAddr, swSviIpAddr }) => [gwSviIpAddr, swSviIpAddr]),
    ...activeBusinesses.map(({ ipRange }) => ipRange.ipaddr),
  ]);
  const placeholders = placeholdersFor([...vlans, ...wanVlanList, ...vlansToSkip]);
  return initNewItem(workType, wirelessList, [...lineNetList, ...placeholders]);
};

/**
 * Gives an item in the default VLAN unused addresses, which it is offered if it moves to another VLAN. `before`: the item
 * as the network has it. If it still has other addresses there, it is offered those.
 */
export const withOwnRange = (
  item: SceneBusinessItem,
  existingBusinesses: ExistingBusinesses,
  before = item,
): SceneBusinessItem => {
  if (item.vlan !== '1') return item;
  const { ipRange } = before.vlan === '1' ? newItemBeside(item.workType, existingBusinesses) : before;
  return { ...item, ipRange };
};
