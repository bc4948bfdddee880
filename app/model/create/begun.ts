import { Canceled } from '#/core/changes/Canceled';
import { overlays } from '#/core/overlays';
import { kvStorage } from '#/core/storage/kvStorage';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import type { GoesOn } from './types';

/**
 * A creation under way. Its devices may know the new password already, and no record tells of them yet: without this
 * nobody could go on once the application has been closed.
 */
export type Begun = GoesOn & {
  mainDeviceSn: string;
  nimboUserId?: string;
  foundOn?: string;
  /** The password with which the devices were found. */
  kestroPassword?: string;
  /** What earlier tries gave them: some may still have one of these. */
  formerPasswords?: string[];
  /** The Wi-Fis that it is to send out. */
  newSsids?: string[];
  /** The note is kept for its password alone. */
  isSetUp?: boolean;
};

const KEY = 'begunNetworks';
/** So many are kept of each user: those of others may be the only ones who know their devices' passwords. */
const MAX_PER_USER = 5;

/** Those of the user himself. */
export const readBegun = async (): Promise<Begun[]> => {
  const all = await kvStorage.readData<Begun[]>(KEY).catch((): Begun[] => []);
  return all.filter(isOwnedBy(getOwner()));
};

const change = (work: (list: Begun[]) => Begun[]) => kvStorage.update<Begun[]>(KEY, (list = []) => work(list));

const isSetUpAs = ({ lnid }: NetworkRecord) => {
  const isOwn = isOwnedBy(getOwner());
  return (begun: Begun) => begun.networkId === lnid && !!begun.isSetUp && isOwn(begun);
};

/** The password that a router was given here which then told the cloud of its network by itself. */
export const notedPassword = async (network: NetworkRecord): Promise<string | undefined> =>
  (await readBegun()).find(isSetUpAs(network))?.networkMgrPwd;

/** The network's record has a password by now. The one that was noted may be replaced any day. */
export const forgetNoted = async (network: NetworkRecord) => {
  if (networkStore.isRefused(network)) return;
  const isNoted = isSetUpAs(network);
  await change((list) => list.filter((begun) => !isNoted(begun))).catch((error) =>
    console.log('the password of a router is still noted:', error),
  );
};

/** Whether the user goes on although the phone notes nothing. */
const askToGoOn = () =>
  new Promise<boolean>((answer) => {
    overlays.show({
      kind: 'alert',
      title: I18n.t('common.notice'),
      message: I18n.t('createNet2.notNoted'),
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel', onPress: () => answer(false) },
        { text: I18n.t('createNet2.goOnAnyway'), style: 'danger', onPress: () => answer(true) },
      ],
    });
  });

const newest = (list: Begun[]) =>
  list.filter(
    ({ nimboUserId }, at) => list.slice(0, at).filter((one) => one.nimboUserId === nimboUserId).length < MAX_PER_USER,
  );

const without = (list: Begun[], mainDeviceSn: string | undefined) => {
  const isOwn = isOwnedBy(getOwner());
  return list.filter((begun) => begun.mainDeviceSn !== mainDeviceSn || !isOwn(begun));
};

/** On a phone that is full the user decides before the devices get a password that only he knows. */
export const keepBegun = async (begun: Begun): Promise<void> => {
  try {
    await change((list) => newest([{ ...begun, nimboUserId: getOwner() }, ...without(list, begun.mainDeviceSn)]));
  } catch (error) {
    console.log('a creation is not noted:', error);
    if (!(await askToGoOn())) throw new Canceled();
  }
};

/** It stays as long as the phone has refused the network's record. */
export const forgetBegun = (mainDeviceSn: string | undefined) =>
  change((list) => {
    const left = without(list, mainDeviceSn);
    return list.filter((begun) => left.includes(begun) || networkStore.isRefused({ lnid: begun.networkId }));
  }).catch((error) => console.log('a creation is still noted:', error));

/** For a router that tells the cloud by itself: until then it has no record, and nothing else knows its password. */
export const keepForPassword = (mainDeviceSn: string | undefined) =>
  change((list) => {
    const others = without(list, mainDeviceSn);
    return list.map((begun) => (others.includes(begun) ? begun : { ...begun, foundOn: undefined, isSetUp: true }));
  }).catch((error) => console.log('the password of a new router is not noted:', error));
