import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import type { RouteName } from '#/core/navigation';
import { prepareFirstScreen } from '#/features/projectHome';
import { prepareHome } from '#/home/shell/firstScreens';

/** In milliseconds. Who has to wait longer sees that the application is coming. */
const PATIENCE = 300;

/** The screen to begin with: the first real one, unless it takes its time. */
export const firstScreen = (): Promise<RouteName> => {
  const [ready, waiting] = Constant.isHomeApp()
    ? ([prepareHome(), 'HomeAdvertising'] as const)
    : ([prepareFirstScreen(), 'Advertising'] as const);
  return Promise.race([ready, commonDelay(PATIENCE).then(() => waiting)]);
};
