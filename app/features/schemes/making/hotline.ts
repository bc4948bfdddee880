import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { settings } from '#/core/settings';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { openLink } from '#/platform/links';

/** Calls the hotline, which plans what the application can't. */
export const callHotline = async () => {
  trackEvent(eventRecords.evClickCall400);
  try {
    await openLink(`tel:${settings.serviceHotline}`);
  } catch {
    toast.show(I18n.t('components.appCannotCall'));
  }
};

/** Says why the application can't plan this, and offers to call the hotline. */
export const offerCall = (message: string) => {
  if (!settings.serviceHotline) return tell('common.notice', message);
  ask({
    title: I18n.t('common.notice'),
    message,
    buttons: [{ text: I18n.t('common.cancel') }, { text: I18n.t('common.dial'), onPress: () => void callHotline() }],
  });
};
