import type { SceneBusinessItem } from './SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem, INNER_VLAN, IPTV_VLAN, udfineItemStartId } from './sceneDefaults';

const nameOf = ({ workType, wireCfg, workName }: SceneBusinessItem) =>
  workType === 'wireless' ? wireCfg.ssidName : workName;

const GUESTS = 8;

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
    others.some((item) => item.keyId === number || item.vlan === `${number}` || nameOf(item).includes(`${number}`));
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
