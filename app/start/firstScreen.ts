import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import type { RouteName } from '#/core/navigation';
import { prepareFirstScreen } from '#/features/projectHome';
import { preloadHomeTabs } from '#/home/shell/firstScreens';

const SPLASH_DELAY_MS = 300;

/** Returns the first real screen, or the splash screen if that takes longer than `SPLASH_DELAY_MS`. */
export const firstScreen = (): Promise<RouteName> => {
  const [ready, waiting] = Constant.isHomeApp()
    ? ([preloadHomeTabs(), 'HomeAdvertising'] as const)
    : ([prepareFirstScreen(), 'Advertising'] as const);
  return Promise.race([ready, commonDelay(SPLASH_DELAY_MS).then(() => waiting)]);
};
