import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { settings } from '#/core/settings';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { openLink } from '#/platform/links';

/** Calls the people who plan what the application doesn't. */
export const callHotline = async () => {
  trackEvent(eventRecords.evClickCall400);
  try {
    await openLink(`tel:${settings.serviceHotline}`);
  } catch {
    toast.show(I18n.t('components.appCannotCall'));
  }
};

/** Says why this is beyond the application, and offers who can help. */
export const offerCall = (message: string) => {
  if (!settings.serviceHotline) return tell('common.notice', message);
  ask({
    title: I18n.t('common.notice'),
    message,
    buttons: [{ text: I18n.t('common.cancel') }, { text: I18n.t('common.dial'), onPress: () => void callHotline() }],
  });
};
