import { Canceled } from '#/core/changes/Canceled';
import { overlays } from '#/core/overlays';
import { kvStorage } from '#/core/storage/kvStorage';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import type { GoesOn } from './types';

/**
 * A note of a creation that has begun. The devices may have the new password already, while no record tells of them yet: without
 * the note, the user couldn't continue after closing the application.
 */
export type Begun = GoesOn & {
  mainDeviceSn: string;
  nimboUserId?: string;
  foundOn?: string;
  /** The password with which the devices were found. */
  kestroPassword?: string;
  /** The passwords that earlier attempts gave them: some devices may still have one of these. */
  formerPasswords?: string[];
  /** The Wi-Fis that the devices will send out. */
  newSsids?: string[];
  /** The network is set up. The note is kept only for its password. */
  isSetUp?: boolean;
  /** When it was set up, in milliseconds, until the cloud has its home. */
  setUpAt?: number;
};

const KEY = 'begunNetworks';
/** Counted for each user: another user's notes may be the only place that has the passwords of his devices. */
const MAX_PER_USER = 5;

/** Returns the notes of the current user. */
export const readBegun = async (): Promise<Begun[]> => {
  const all = await kvStorage.readData<Begun[]>(KEY).catch((): Begun[] => []);
  return all.filter(isOwnedBy(getOwner()));
};

const change = (work: (list: Begun[]) => Begun[]) => kvStorage.update<Begun[]>(KEY, (list = []) => work(list));

const isSetUpAs = ({ lnid }: NetworkRecord) => {
  const isOwn = isOwnedBy(getOwner());
  return (begun: Begun) => begun.networkId === lnid && !!begun.isSetUp && isOwn(begun);
};

/** Returns the password that this phone has given to a router which then registered its network with the cloud itself. */
export const notedPassword = async (network: NetworkRecord): Promise<string | undefined> =>
  (await readBegun()).find(isSetUpAs(network))?.networkMgrPwd;

/** Deletes the note once the network's record has a password: the noted one may become outdated. */
export const forgetNoted = async (network: NetworkRecord) => {
  if (networkStore.isRefused(network)) return;
  const isNoted = isSetUpAs(network);
  await change((list) => list.filter((begun) => !isNoted(begun))).catch((error) =>
    console.log('the password of a router is still noted:', error),
  );
};

/** Notes that the cloud has these homes: nobody waits for their routers any more. */
export const noteRegistered = (lnids: string[]) =>
  change((list) =>
    list.map((begun) => (lnids.includes(begun.networkId) ? { ...begun, setUpAt: undefined } : begun)),
  ).catch((error) => console.log('a router is still waited for:', error));

/** Asks whether to continue although the phone can't store the note. */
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

/**
 * Stores a note. If the phone is full, the user decides whether to continue: then only he knows the password that the devices
 * get.
 */
export const keepBegun = async (begun: Begun): Promise<void> => {
  try {
    await change((list) => newest([{ ...begun, nimboUserId: getOwner() }, ...without(list, begun.mainDeviceSn)]));
  } catch (error) {
    console.log('a creation is not noted:', error);
    if (!(await askToGoOn())) throw new Canceled();
  }
};

/** Deletes the note, unless the phone couldn't store the network's record. */
export const forgetBegun = (mainDeviceSn: string | undefined) =>
  change((list) => {
    const left = without(list, mainDeviceSn);
    return list.filter((begun) => left.includes(begun) || networkStore.isRefused({ lnid: begun.networkId }));
  }).catch((error) => console.log('a creation is still noted:', error));

/**
 * Keeps the note only for its password, for a router that registers with the cloud itself: until then it has no record, and
 * nothing else has its password.
 */
export const keepForPassword = (mainDeviceSn: string | undefined) =>
  change((list) => {
    const others = without(list, mainDeviceSn);
    return list.map((begun) =>
      others.includes(begun) ? begun : { ...begun, foundOn: undefined, isSetUp: true, setUpAt: Date.now() },
    );
  }).catch((error) => console.log('the password of a new router is not noted:', error));
