import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Shown if the page was opened without an event. */
export const NoEventChosen = () => (
  <Screen>
    <Empty
      icon="calendar"
      title={I18n.t('Workshop.noEventChosen')}
      action={I18n.t('Workshop.workshopList')}
      onAction={() => replace('WorkshopList')}
    />
  </Screen>
);
