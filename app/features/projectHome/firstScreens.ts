import { commonDelay } from '#/core/helpers/time';
import { lazyScreen } from '#/core/lazyScreen';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { legacyBridges } from './projects/legacyBridges';
import { readProjects } from './projects/projectLists';
import { projectTab } from './projectTab';

export const homeTabs = lazyScreen(() => import('./HomeTabs'));

const LEGACY_BRIDGES_TIMEOUT_MS = 3000;

const hasProjects = () => readProjects().own.length > 0;

/** Whoever is signed in begins with his projects, and so does whoever has some on this phone: on site they work. */
const beginsAtHome = async () => {
  if (store.getState().app.nimboAuth?.key) return true;
  await networkStore.loading;
  if (hasProjects() || !getOwner()) return hasProjects();
  // He may have none but those of older bridges, on whose Wi-Fi there is no Internet to sign in with.
  await Promise.race([legacyBridges.load(), commonDelay(LEGACY_BRIDGES_TIMEOUT_MS)]);
  return hasProjects();
};

/** Brings the code of the installer's home. A screen that cannot be fetched says so itself when it is shown. */
export const fetchHome = () => Promise.allSettled([homeTabs.preload(), projectTab.preload()]);

/** The screen that the user begins with, once its code is here. */
export const prepareFirstScreen = async (): Promise<'HomeTabs' | 'Introduction'> => {
  if (!(await beginsAtHome())) return 'Introduction';
  await fetchHome();
  return 'HomeTabs';
};
