import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';

/** Stands on a device's page once another user has removed the device from the network. */
export const GoneDevice = () => (
  <Screen>
    <Empty title={I18n.t('deviceUpdate.gone')} />
  </Screen>
);
