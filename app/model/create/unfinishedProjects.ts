import { Canceled } from '#/core/changes/Canceled';
import { overlays } from '#/core/overlays';
import { kvStorage } from '#/core/storage/kvStorage';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import type { NetworkToJoin } from './types';

/**
 * A note of a network whose creation has begun. The devices may have the new password already, while no record tells of
 * them yet: without the note, the user couldn't continue after closing the application.
 */
export type UnfinishedProject = NetworkToJoin & {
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
export const readUnfinishedProjects = async (): Promise<UnfinishedProject[]> => {
  const allProjects = await kvStorage.readData<UnfinishedProject[]>(KEY).catch((): UnfinishedProject[] => []);
  return allProjects.filter(isOwnedBy(getOwner()));
};

const changeNotes = (edit: (projects: UnfinishedProject[]) => UnfinishedProject[]) =>
  kvStorage.update<UnfinishedProject[]>(KEY, (projects = []) => edit(projects));

/** Returns whether a note was kept only for the password of this network. */
const isPasswordNoteOf = ({ lnid }: NetworkRecord) => {
  const isOwn = isOwnedBy(getOwner());
  return (project: UnfinishedProject) => project.networkId === lnid && !!project.isSetUp && isOwn(project);
};

/**
 * Returns the password that this phone has given to a router which then registered its network with the cloud itself.
 */
export const readNotedPassword = async (network: NetworkRecord): Promise<string | undefined> =>
  (await readUnfinishedProjects()).find(isPasswordNoteOf(network))?.networkMgrPwd;

/** Deletes the note once the network's record has a password: the noted one may become outdated. */
export const deleteNotedPassword = async (network: NetworkRecord) => {
  if (networkStore.isRefused(network)) return;
  const isPasswordNote = isPasswordNoteOf(network);
  await changeNotes((projects) => projects.filter((project) => !isPasswordNote(project))).catch((error) =>
    console.log('the password of a router is still noted:', error),
  );
};

/** Notes that the cloud has these homes: nobody waits for their routers any more. */
export const noteRegistered = (lnids: string[]) =>
  changeNotes((projects) =>
    projects.map(
      (project): UnfinishedProject =>
        lnids.includes(project.networkId) ? { ...project, setUpAt: undefined } : project,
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

/** Returns the newest notes of each user. */
const newestOf = (projects: UnfinishedProject[]) =>
  projects.filter(({ nimboUserId }, index) => {
    const newerProjects = projects.slice(0, index).filter((project) => project.nimboUserId === nimboUserId);
    return newerProjects.length < MAX_PER_USER;
  });

/** Returns whether a note is the current user's and tells of this main device. */
const isNoteOf = (mainDeviceSn: string | undefined) => {
  const isOwn = isOwnedBy(getOwner());
  return (project: UnfinishedProject) => project.mainDeviceSn === mainDeviceSn && isOwn(project);
};

/**
 * Stores a note. If the phone is full, the user decides whether to continue: then only he knows the password that the
 * devices get.
 */
export const storeUnfinishedProject = async (project: UnfinishedProject): Promise<void> => {
  const isOlderNote = isNoteOf(project.mainDeviceSn);
  const note: UnfinishedProject = { ...project, nimboUserId: getOwner() };
  try {
    await changeNotes((projects) => newestOf([note, ...projects.filter((otherNote) => !isOlderNote(otherNote))]));
  } catch (error) {
    console.log('a creation is not noted:', error);
    if (!(await askToGoOn())) throw new Canceled();
  }
};

/** Deletes the note, unless the phone couldn't store the network's record. */
export const deleteUnfinishedProject = (mainDeviceSn: string | undefined) => {
  const isNote = isNoteOf(mainDeviceSn);
  return changeNotes((projects) =>
    projects.filter((project) => !isNote(project) || networkStore.isRefused({ lnid: project.networkId })),
  ).catch((error) => console.log('a creation is still noted:', error));
};

/**
 * Keeps the note only for its password, for a router that registers with the cloud itself: until then it has no record,
 * and nothing else has its password.
 */
export const keepOnlyPassword = (mainDeviceSn: string | undefined) => {
  const isNote = isNoteOf(mainDeviceSn);
  return changeNotes((projects) =>
    projects.map(
      (project): UnfinishedProject =>
        isNote(project) ? { ...project, foundOn: undefined, isSetUp: true, setUpAt: Date.now() } : project,
    ),
  ).catch((error) => console.log('the password of a new router is not noted:', error));
};
