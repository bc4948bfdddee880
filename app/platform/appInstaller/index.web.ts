import { systemSheet } from '../systemSheet';
import type { AppInstaller } from './types';

export type * from './types';

export const appInstaller: AppInstaller = {
  canInstall: true,
  install: async (path) => {
    const choices = [{ value: 'install', label: 'Install' }];
    await systemSheet({ title: 'Install this application?', message: path.split('/').pop(), choices });
  },
};
