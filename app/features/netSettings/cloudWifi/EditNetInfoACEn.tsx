import { back, type ScreenProps } from '#/core/navigation';
import { CloudWifiForm } from './CloudWifiForm';

export default function EditNetInfoACEn({ route }: ScreenProps<'EditNetInfoACEn'>) {
  return <CloudWifiForm {...route.params} leave={() => back(route)} />;
}
