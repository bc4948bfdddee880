import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import type { RouteName } from '#/core/navigation';
import { prepareFirstScreen } from '#/features/projectHome';
import { preloadHomeTabs } from '#/home/shell/firstScreens';

const SPLASH_DELAY_MS = 300;

/** Returns the first real screen, or the splash screen if that takes longer than `SPLASH_DELAY_MS`. */
export const firstScreen = (): Promise<RouteName> => {
  const realScreen = Constant.isHomeApp() ? preloadHomeTabs() : prepareFirstScreen();
  const splashScreen = Constant.isHomeApp() ? 'HomeAdvertising' : 'Advertising';
  return Promise.race([realScreen, commonDelay(SPLASH_DELAY_MS).then(() => splashScreen as RouteName)]);
};
