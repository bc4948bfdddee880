import type { ScreenProps } from '#/core/navigation';
import { FirstWifiPage } from './FirstWifiPage';

export default function CreateNetSetWifi3({ route }: ScreenProps<'CreateNetSetWifi3'>) {
  return <FirstWifiPage params={route.params} />;
}
