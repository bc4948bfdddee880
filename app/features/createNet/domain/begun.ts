import { kvStorage } from '#/core/storage/kvStorage';
import type { GoesOn } from './types';

/**
 * A creation under way. Its devices may know the new password already, and no record tells of them yet: without this
 * nobody could go on once the application has been closed.
 */
type Begun = GoesOn & {
  mainDeviceSn: string;
  foundOn?: string;
  /** The password with which the devices were found. */
  kestroPassword?: string;
};

const KEY = 'begunNetworks';
const MOST = 5;

export const readBegun = () => kvStorage.readData<Begun[]>(KEY).catch((): Begun[] => []);

const change = (work: (list: Begun[]) => Begun[]) =>
  kvStorage.update<Begun[]>(KEY, (list = []) => work(list)).catch((error) => console.log('not noted:', error));

export const keepBegun = (begun: Begun) =>
  change((list) => [begun, ...list.filter(({ mainDeviceSn }) => mainDeviceSn !== begun.mainDeviceSn)].slice(0, MOST));

export const forgetBegun = (mainDeviceSn: string | undefined) =>
  change((list) => list.filter((begun) => begun.mainDeviceSn !== mainDeviceSn));
