import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import type { KeepAwake } from './types';

export type * from './types';

const report = (error: unknown) => console.log('the screen may go off', `${error}`);
let count = 0;

export const keepAwake: KeepAwake = () => {
  const tag = `awake ${++count}`;
  const activation = activateKeepAwakeAsync(tag);
  activation.catch(report);
  return () => void activation.then(() => deactivateKeepAwake(tag)).catch(() => {});
};
