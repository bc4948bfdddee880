import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { createPan } from '#/core/telemetry/sysLog';
import { I18n } from '#/core/text/I18n';

/** Sends the log of the application once the user has said so. */
export const offerReport = () =>
  ask({
    title: I18n.t('home.appErrorTip1'),
    message: I18n.t('home.appErrorTip2'),
    buttons: [
      { text: I18n.t('home.nothing') },
      {
        text: I18n.t('home.reportProb'),
        onPress: () => {
          createPan();
          toast.showCenterTips(I18n.t('home.reported'));
        },
      },
    ],
  });
