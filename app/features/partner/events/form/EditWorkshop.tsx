import type { ScreenProps } from '#/core/navigation';
import { useKinds } from '../kinds';
import { useEventRights } from '../rights';
import CreateWorkshop from './CreateWorkshop';
import { ExistingEvent } from './ExistingEvent';

/** Shows the form that changes the workshop `item` or, without one, the form for a new workshop. */
export default function EditWorkshop({ route }: ScreenProps<'EditWorkshop'>) {
  const { item, scheduleType, refresh } = route.params ?? {};
  const rights = useEventRights(route.params);
  const kinds = useKinds(scheduleType) ?? [];
  if (!item) return <CreateWorkshop route={route} />;
  return (
    <ExistingEvent
      key={item.workshopCode}
      from={route.key}
      item={item}
      kinds={kinds.filter(({ commonType }) => commonType === 'workshop')}
      rights={rights}
      refresh={refresh}
    />
  );
}
