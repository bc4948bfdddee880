import type { ScreenProps } from '#/core/navigation';
import { NetworkPage } from './NetworkPage';

/** The page without scenes, through the cloud. */
export default function NetInfoDetailTabsNimboOld({ route }: ScreenProps<'NetInfoDetailTabsNimboOld'>) {
  return <NetworkPage route={route} isEarlier />;
}
