import { navigate, type ScreenProps } from '#/core/navigation';
import { type EventFamily, ownAccount } from '../eventCalls';
import { SignedInScreen } from '../SignedInScreen';
import { EventList } from './EventList';
import { PartnerHead } from './PartnerHead';
import { useEventList } from './useEventList';
import { useEvents } from './useEvents';

type Props = ScreenProps<'WorkshopList' | 'TavrinList'> & { title: string; family: EventFamily };

/**
 * Lists the workshops, or the events where branded kits are handed out, as `family` says: the user's own, or another
 * organiser's.
 */
export function FamilyList({ route: { params }, title, family }: Props) {
  const organiser = params?.vadUserInfo;
  const userId = organiser ? (organiser.vadUserId ?? '') : ownAccount();
  const events = useEvents(userId, family);
  const refresh = () => void events.refetch();
  const { rows, empty } = useEventList(params, { title, family, userId, refresh });
  const openVisitors = () =>
    navigate('ScheduleStatisticsTavrin', { vadUserId: organiser && userId, name: organiser?.vadUserId });
  return (
    <SignedInScreen scroll={false}>
      <EventList
        {...rows}
        query={events}
        onRefresh={refresh}
        head={organiser ? <PartnerHead organiser={organiser} /> : null}
        empty={empty}
        family={family}
        showsKitTime={family === 'workshop'}
        onVisitors={family === 'tavrin' ? openVisitors : undefined}
      />
    </SignedInScreen>
  );
}
