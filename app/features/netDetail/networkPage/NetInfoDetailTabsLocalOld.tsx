import type { ScreenProps } from '#/core/navigation';
import NetInfoDetailTabsLocal from './NetInfoDetailTabsLocal';

/** The page without scenes, on site. */
export default function NetInfoDetailTabsLocalOld({ route }: ScreenProps<'NetInfoDetailTabsLocalOld'>) {
  return <NetInfoDetailTabsLocal route={route} isEarlier />;
}
