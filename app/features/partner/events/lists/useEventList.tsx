import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { push, type Routes } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { EventFamily } from '../eventCalls';
import type { ShownSchedule } from '../eventTimes';
import { useKinds } from '../kinds';
import { useEventRights } from '../rights';
import { openEvent } from './openEvent';

type Options = {
  title: string;
  family: EventFamily;
  /** The organiser's account. */
  userId: string;
  refresh: () => void;
};

/**
 * Sets the header of a list of events. Returns what its rows show and open, and what stands there while it is empty.
 * Without `params.vadUserInfo` the events are the user's own, and he can add others.
 */
export const useEventList = (params: Routes['WorkshopList'], { title, family, userId, refresh }: Options) => {
  const t = I18n.t;
  const otherOrganiser = params?.vadUserInfo;
  const rights = useEventRights(params);
  const kinds = useKinds();
  const { isCseUser, hasRightsToPublic } = rights;
  const label = t(family === 'workshop' ? 'Workshop.newWorkshop' : 'Workshop.newTavrin');
  const onPressAdd = () =>
    push(family === 'workshop' ? 'CreateWorkshop' : 'EditTavrin', {
      edit: false,
      item: undefined,
      refresh,
      isCseUser,
      hasRightsToPublic,
      scheduleType: kinds,
    });
  // Only the organiser can add events.
  useHeader({ title, right: otherOrganiser ? undefined : { label, icon: 'tainjiavlan', onPress: onPressAdd } });
  return {
    rows: {
      kinds: kinds ?? [],
      showsPublic: isCseUser || hasRightsToPublic,
      onPress: (event: ShownSchedule) =>
        openEvent(event, { organiser: otherOrganiser, userId, rights, kinds, refresh }),
    },
    empty: (
      <Empty
        icon="calendar"
        title={t('Common.noData')}
        text={t(otherOrganiser ? 'Workshop.noEventsOfOther' : 'Workshop.noEventsNote')}
        {...(!otherOrganiser && { action: label, onAction: onPressAdd })}
      />
    ),
  };
};
