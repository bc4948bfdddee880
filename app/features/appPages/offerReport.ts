/*
 * Asks first, and creates and sends the log only if the user agrees. The outcome is then told in
 * one of two ways, as a passing tip or as a message with the reason.
 */
import { ask } from '#/components/overlay/ask';
import { Loading } from '#/components/overlay/Loading';
import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { createPan } from '#/core/telemetry/sysLog';
import { I18n } from '#/core/text/I18n';

const report = async () => {
  Loading.show({ text: I18n.t('common.pleaseWait2') });
  const { success, msg } = await createPan();
  // The waiting sign goes before either outcome is shown.
  Loading.hide();
  if (success) toast.showCenterTips(I18n.t('home.reported'));
  else tell('home.reportFailed', msg);
};

/** Offers to send the application's log. */
export const offerReport = () =>
  ask({
    title: I18n.t('home.appErrorTip1'),
    message: I18n.t('home.appErrorTip2'),
    buttons: [{ text: I18n.t('home.nothing') }, { text: I18n.t('home.reportProb'), onPress: () => void report() }],
  });
