import { useSyncExternalStore } from 'react';
import { tell } from '#/components/overlay/tell';
import { LocalJsonStore } from '#/core/storage/LocalJsonStore';
import { I18n } from '#/core/text/I18n';
import type { BridgeProject } from './BridgeProject';

// The projects as a whole. What is in them is read and changed through the `nbDb` functions.

const STORE = 'cloudBridgeStore';
export const projects = new LocalJsonStore<BridgeProject>(STORE);

export const loadBridgeProjects = () => projects.load();

/** The projects as they stand in the phone's storage, after all that was changed so far. */
export const readWrittenProjects = async (): Promise<BridgeProject[]> => {
  const written = new LocalJsonStore<BridgeProject>(STORE);
  await written.load();
  return written.query();
};

/** In the order in which they were made. */
export const listBridgeItem = (): BridgeProject[] => projects.query({ filter: ({ isDelete }) => !isDelete });

export const findBridgeItem = (lnid?: string | null): BridgeProject | null =>
  projects.query({ filter: (project) => project.lnid === lnid })[0] ?? null;

export const isExstsProjectByName = (name: string): boolean =>
  listBridgeItem().some(({ networkName }) => networkName === name);

/** Null when there is a project with this id already. */
export const createBridgeItem = (networkName: string, lnid: string, groups: BridgeProject['groups'] = []) => {
  if (findBridgeItem(lnid)) return null;
  const now = Date.now();
  return projects.push({
    ...{ lnid, networkName, createTime: now, lstMTime: now },
    ...{ isDelete: false, hasSync: false, isBridgeProject: true, isOldVersion: true, groups },
  });
};

/** Stores what has changed in a project. Null when there is none with this id. */
export const submitBridgeChange = (changed: Partial<BridgeProject> & Pick<BridgeProject, 'lnid'>) => {
  const project = findBridgeItem(changed.lnid);
  if (!project) return null;
  Object.assign(project, changed, { hasSync: false, lstMTime: Date.now() });
  projects.update(project);
  return project;
};

export const deleteBridgeProject = (lnid: string): void => {
  const project = findBridgeItem(lnid);
  if (project) projects.delete(project);
};

/** Announces "change" after each change. */
export const geBridgetEmitter = () => projects.getEmitter();

let version = 0;
let wasRefused = false;
geBridgetEmitter().addListener('change', () => {
  version++;
  // Nobody else has a copy.
  const isRefused = projects.isRefused();
  if (isRefused && !wasRefused) tell('common.notice', I18n.t('createNet2.notStored'));
  wasRefused = isRefused;
});
const subscribe = (listener: () => void) => geBridgetEmitter().addListener('change', listener).remove;

/** Draws a screen anew whenever a project may have changed, so that it can read them as it is drawn. */
export const useBridgeProjects = (): void => void useSyncExternalStore(subscribe, () => version);
