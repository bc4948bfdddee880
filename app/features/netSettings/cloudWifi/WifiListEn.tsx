import { navigate, type ScreenProps } from '#/core/navigation';
import { CloudWifiList } from './CloudWifiList';
import { findTemplate } from './cloudSsids';

/** Of a network whose access points take their settings from a template. */
export default function WifiListEn({ route }: ScreenProps<'WifiListEn'>) {
  return <CloudWifiList {...route.params} find={findTemplate} edit={(edited) => navigate('EditNetInfoEn', edited)} />;
}
