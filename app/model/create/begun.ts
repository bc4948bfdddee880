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
export type UnfinishedProject = GoesOn & {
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
export const readBegun = async (): Promise<UnfinishedProject[]> => {
  const allProjects = await kvStorage.readData<UnfinishedProject[]>(KEY).catch((): UnfinishedProject[] => []);
  return allProjects.filter(isOwnedBy(getOwner()));
};

const change = (work: (list: UnfinishedProject[]) => UnfinishedProject[]) =>
  kvStorage.update<UnfinishedProject[]>(KEY, (list = []) => work(list));

const isSetUpAs = ({ lnid }: NetworkRecord) => {
  const isOwn = isOwnedBy(getOwner());
  return (unfinished: UnfinishedProject) => unfinished.networkId === lnid && !!unfinished.isSetUp && isOwn(unfinished);
};

/** Returns the password that this phone has given to a router which then registered its network with the cloud itself. */
export const notedPassword = async (network: NetworkRecord): Promise<string | undefined> =>
  (await readBegun()).find(isSetUpAs(network))?.networkMgrPwd;

/** Deletes the note once the network's record has a password: the noted one may become outdated. */
export const forgetNoted = async (network: NetworkRecord) => {
  if (networkStore.isRefused(network)) return;
  const isNoted = isSetUpAs(network);
  await change((list) => list.filter((unfinished) => !isNoted(unfinished))).catch((error) =>
    console.log('the password of a router is still noted:', error),
  );
};

/** Notes that the cloud has these homes: nobody waits for their routers any more. */
export const noteRegistered = (lnids: string[]) =>
  change((list) =>
    list.map((unfinished) =>
      lnids.includes(unfinished.networkId) ? { ...unfinished, setUpAt: undefined } : unfinished,
    ),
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

const newest = (list: UnfinishedProject[]) =>
  list.filter(
    ({ nimboUserId }, index) =>
      list.slice(0, index).filter((project) => project.nimboUserId === nimboUserId).length < MAX_PER_USER,
  );

const without = (list: UnfinishedProject[], mainDeviceSn: string | undefined) => {
  const isOwn = isOwnedBy(getOwner());
  return list.filter((unfinished) => unfinished.mainDeviceSn !== mainDeviceSn || !isOwn(unfinished));
};

/**
 * Stores a note. If the phone is full, the user decides whether to continue: then only he knows the password that the devices
 * get.
 */
export const keepBegun = async (unfinished: UnfinishedProject): Promise<void> => {
  try {
    await change((list) =>
      newest([{ ...unfinished, nimboUserId: getOwner() }, ...without(list, unfinished.mainDeviceSn)]),
    );
  } catch (error) {
    console.log('a creation is not noted:', error);
    if (!(await askToGoOn())) throw new Canceled();
  }
};

/** Deletes the note, unless the phone couldn't store the network's record. */
export const forgetBegun = (mainDeviceSn: string | undefined) =>
  change((list) => {
    const remainingProjects = without(list, mainDeviceSn);
    return list.filter(
      (unfinished) => remainingProjects.includes(unfinished) || networkStore.isRefused({ lnid: unfinished.networkId }),
    );
  }).catch((error) => console.log('a creation is still noted:', error));

/**
 * Keeps the note only for its password, for a router that registers with the cloud itself: until then it has no record, and
 * nothing else has its password.
 */
export const keepForPassword = (mainDeviceSn: string | undefined) =>
  change((list) => {
    const otherProjects = without(list, mainDeviceSn);
    return list.map((unfinished) =>
      otherProjects.includes(unfinished)
        ? unfinished
        : { ...unfinished, foundOn: undefined, isSetUp: true, setUpAt: Date.now() },
    );
  }).catch((error) => console.log('the password of a new router is not noted:', error));
