import { Platform } from 'react-native';
import { lazyScreen } from '#/core/lazyScreen';
import { initOneLogin } from '#/features/account';
import { projectTab } from './projectTab';

export const homeTabs = lazyScreen(() => import('./HomeTabs'));

let ready: Promise<'HomeTabs'> | undefined;

const fetchTabs = async () => {
  if (Platform.OS === 'android') void initOneLogin();
  // A screen that can't be fetched says so itself when it is shown.
  await Promise.allSettled([homeTabs.preload(), projectTab.preload()]);
  return 'HomeTabs' as const;
};

/** Resolves once the code of the first page is loaded. */
export const preloadHomeTabs = (): Promise<'HomeTabs'> => {
  ready ??= fetchTabs();
  return ready;
};
