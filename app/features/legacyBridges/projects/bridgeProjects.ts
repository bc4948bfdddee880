import { useSyncExternalStore } from 'react';
import { tell } from '#/components/overlay/tell';
import { LocalJsonStore } from '#/core/storage/LocalJsonStore';
import { I18n } from '#/core/text/I18n';
import type { BridgeProject } from './BridgeProject';

// Whole projects. The `nbDb` functions read and change what is in them.

const STORE = 'cloudBridgeStore';
export const projects = new LocalJsonStore<BridgeProject>(STORE);

export const loadBridgeProjects = () => projects.load();

/** Reads the projects from the phone's storage, with all changes so far. */
export const readWrittenProjects = async (): Promise<BridgeProject[]> => {
  const storedProjects = new LocalJsonStore<BridgeProject>(STORE);
  await storedProjects.load();
  return storedProjects.query();
};

/** In the order of their creation. */
export const listBridgeItem = (): BridgeProject[] => projects.query({ filter: ({ isDelete }) => !isDelete });

export const findBridgeItem = (lnid?: string | null): BridgeProject | null =>
  projects.query({ filter: (project) => project.lnid === lnid })[0] ?? null;

export const isExstsProjectByName = (name: string): boolean =>
  listBridgeItem().some(({ networkName }) => networkName === name);

/** Returns null if a project with this id exists. */
export const createBridgeItem = (networkName: string, lnid: string, groups: BridgeProject['groups'] = []) => {
  if (findBridgeItem(lnid)) return null;
  const now = Date.now();
  return projects.push({
    lnid,
    networkName,
    createTime: now,
    lstMTime: now,
    isDelete: false,
    hasSync: false,
    isBridgeProject: true,
    isOldVersion: true,
    groups,
  });
};

/** Stores changes of a project. Returns null if there is none with this id. */
export const submitBridgeChange = (changes: Partial<BridgeProject> & Pick<BridgeProject, 'lnid'>) => {
  const project = findBridgeItem(changes.lnid);
  if (!project) return null;
  Object.assign(project, changes);
  project.hasSync = false;
  project.lstMTime = Date.now();
  projects.update(project);
  return project;
};

export const deleteBridgeProject = (lnid: string): void => {
  const project = findBridgeItem(lnid);
  if (project) projects.delete(project);
};

/** Sends "change" after each change. */
export const geBridgetEmitter = () => projects.getEmitter();

let version = 0;
let wasRefused = false;
geBridgetEmitter().addListener('change', () => {
  version++;
  // The user has to know: there is no other copy.
  const isRefused = projects.isRefused();
  if (isRefused && !wasRefused) tell('common.notice', I18n.t('createNet2.notStored'));
  wasRefused = isRefused;
});
const subscribe = (listener: () => void) => geBridgetEmitter().addListener('change', listener).remove;

/** Renders a screen again whenever a project may have changed. */
export const useBridgeProjects = (): void => void useSyncExternalStore(subscribe, () => version);
