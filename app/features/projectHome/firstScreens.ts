import { lazyScreen } from '#/core/lazyScreen';
import { store } from '#/core/store/store';
import { networkStore } from '#/model/store/networkStore';
import { readProjects } from './projects/projectLists';
import { projectTab } from './projectTab';

export const homeTabs = lazyScreen(() => import('./HomeTabs'));

/** Whoever is signed in begins with his projects, and so does whoever has some on this phone: on site they work. */
const beginsAtHome = async () => {
  if (store.getState().app.nimboAuth?.key) return true;
  await networkStore.loading;
  return readProjects().own.length > 0;
};

/** Brings the code of the installer's home. A screen that cannot be fetched says so itself when it is shown. */
export const fetchHome = () => Promise.allSettled([homeTabs.preload(), projectTab.preload()]);

/** The screen that the user begins with, once its code is here. */
export const prepareFirstScreen = async (): Promise<'HomeTabs' | 'Introduction'> => {
  if (!(await beginsAtHome())) return 'Introduction';
  await fetchHome();
  return 'HomeTabs';
};
