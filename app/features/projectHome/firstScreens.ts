import { commonDelay } from '#/core/helpers/time';
import { lazyScreen } from '#/core/lazyScreen';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { legacyBridges } from './projects/legacyBridges';
import { headOfLastRun, headRead } from './projects/projectHead';
import { readProjects } from './projects/projectLists';
import { projectTab } from './projectTab';

export const homeTabs = lazyScreen(() => import('./HomeTabs'));

const LEGACY_BRIDGES_TIMEOUT_MS = 3000;

const hasProjects = () => readProjects().own.length > 0;

/** Whether the user is signed in, or has projects on this phone, which work on site. */
const beginsAtHome = async () => {
  if (store.getState().app.nimboAuth?.key) return true;
  await networkStore.loading;
  if (hasProjects() || !getOwner()) return hasProjects();
  // He may only have projects of older bridges, whose Wi-Fi has no Internet for signing in.
  await Promise.race([legacyBridges.load(), commonDelay(LEGACY_BRIDGES_TIMEOUT_MS)]);
  return hasProjects();
};

/** Reads the rows with which the list of projects begins. If there are none, the first screen needs the networks. */
export const readAhead = async () => {
  await headRead;
  if (!headOfLastRun()?.rows.length) await networkStore.loading;
};

/** Loads the code of the installer's home. If that fails, the screen says so itself. */
export const fetchHome = () => Promise.allSettled([homeTabs.preload(), projectTab.preload()]);

/** Returns the user's first screen, once its code is loaded, and the rows with which the list of projects begins. */
export const prepareFirstScreen = async (): Promise<'HomeTabs' | 'Introduction'> => {
  if (!(await beginsAtHome())) return 'Introduction';
  await Promise.all([fetchHome(), headRead]);
  return 'HomeTabs';
};
