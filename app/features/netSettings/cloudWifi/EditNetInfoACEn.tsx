/*
 * Shows the form for an access controller's SSID, without `savePortal`.
 */
import type { ScreenProps } from '#/core/navigation';
import { CloudWifiForm } from './CloudWifiForm';

export default function EditNetInfoACEn({ route }: ScreenProps<'EditNetInfoACEn'>) {
  return <CloudWifiForm {...route.params} route={route} />;
}
