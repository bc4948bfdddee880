import type { ScreenProps } from '#/core/navigation';
import { useKinds } from '../kinds';
import { useEventRights } from '../rights';
import CreateWorkshop from './CreateWorkshop';
import { ExistingEvent } from './ExistingEvent';

/** Changes a workshop, or creates one. */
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
