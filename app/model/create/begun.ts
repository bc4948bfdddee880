import { kvStorage } from '#/core/storage/kvStorage';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import type { GoesOn } from './types';

/**
 * A creation under way. Its devices may know the new password already, and no record tells of them yet: without this
 * nobody could go on once the application has been closed.
 */
type Begun = GoesOn & {
  mainDeviceSn: string;
  nimboUserId?: string;
  foundOn?: string;
  /** The password with which the devices were found. */
  kestroPassword?: string;
};

const KEY = 'begunNetworks';
const MOST = 5;

/** Those of the user himself. */
export const readBegun = async (): Promise<Begun[]> => {
  const all = await kvStorage.readData<Begun[]>(KEY).catch((): Begun[] => []);
  return all.filter(isOwnedBy(getOwner()));
};

const change = (work: (list: Begun[]) => Begun[]) =>
  kvStorage.update<Begun[]>(KEY, (list = []) => work(list)).catch((error) => console.log('not noted:', error));

const without = (list: Begun[], mainDeviceSn: string | undefined) => {
  const isOwn = isOwnedBy(getOwner());
  return list.filter((begun) => begun.mainDeviceSn !== mainDeviceSn || !isOwn(begun));
};

export const keepBegun = (begun: Begun) =>
  change((list) => [{ ...begun, nimboUserId: getOwner() }, ...without(list, begun.mainDeviceSn)].slice(0, MOST));

export const forgetBegun = (mainDeviceSn: string | undefined) => change((list) => without(list, mainDeviceSn));
