import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Shown if the event is unknown, or its code has not been entered yet. */
export const NoEvent = ({ workshopCode }: { workshopCode?: string }) => (
  <Screen>
    <Empty
      icon="calendar"
      title={I18n.t('Workshop.noEvent')}
      text={I18n.t('Workshop.noEventNote')}
      action={I18n.t('Workshop.enterCode')}
      onAction={() => replace('CheckQRCode', { workshopCode })}
    />
  </Screen>
);
