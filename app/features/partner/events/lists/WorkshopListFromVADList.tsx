import { useState } from 'react';
import { Tabs } from '#/components/screen/Tabs';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { givenName } from '#/features/company';
import { type EventFamily, ownAccount } from '../eventCalls';
import { SignedInScreen } from '../SignedInScreen';
import { EventList } from './EventList';
import { PartnerHead } from './PartnerHead';
import { useEventList } from './useEventList';
import { useEvents } from './useEvents';

/**
 * Lists the events of one organiser, in a tab for workshops and one for events where branded kits are handed out.
 * `vadUserInfo`: the organiser, with `isCseUser` a partner, else a colleague. Without `vadUserInfo`, lists the user's
 * own events.
 */
export default function WorkshopListFromVADList({ route: { params } }: ScreenProps<'WorkshopListFromVADList'>) {
  const t = I18n.t;
  const { vadUserInfo: organiser, isCseUser } = params ?? {};
  const [family, setFamily] = useState<EventFamily>('workshop');
  // `phone` is what a colleague signs in with.
  const userId = organiser ? ((isCseUser ? organiser.vadUserId : organiser.phone) ?? '') : ownAccount();
  const events = { workshop: useEvents(userId, 'workshop'), tavrin: useEvents(userId, 'tavrin') };
  const refresh = () => {
    void events.workshop.refetch();
    void events.tavrin.refetch();
  };
  const { rows, empty } = useEventList(params, { title: t('Workshop.workshopList'), family, userId, refresh });
  const openVisitors = () =>
    navigate('ScheduleStatisticsTavrin', {
      vadUserId: organiser && userId,
      name: organiser && (givenName(organiser.fullName) || userId),
    });
  const isEmpty = [events.workshop, events.tavrin].every(({ data }) => data && !data.list.length);
  return (
    <SignedInScreen
      scroll={false}
      top={
        <Tabs
          value={family}
          onChange={setFamily}
          tabs={[
            { value: 'workshop', label: t('Workshop.workshop') },
            { value: 'tavrin', label: t('Workshop.tavrin') },
          ]}
        />
      }
    >
      <EventList
        {...rows}
        key={family}
        query={events[family]}
        head={organiser ? <PartnerHead organiser={organiser} isColleague={!isCseUser} /> : null}
        empty={isEmpty ? empty : null}
        family={family}
        onVisitors={family === 'tavrin' ? openVisitors : undefined}
      />
    </SignedInScreen>
  );
}
