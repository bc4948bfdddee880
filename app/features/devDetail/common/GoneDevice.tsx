import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { useWhenInFront } from '#/core/inFront';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

/**
 * Stands on a device's page once another user has removed the device from the network. Cancels the questions about the
 * device: the user could still agree to restart it.
 */
export function GoneDevice() {
  useWhenInFront(true, () => overlays.cancelQuestions());
  return (
    <Screen>
      <Empty title={I18n.t('deviceUpdate.gone')} />
    </Screen>
  );
}
