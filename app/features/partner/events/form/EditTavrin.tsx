import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useKinds } from '../kinds';
import { useEventRights } from '../rights';
import { ExistingEvent } from './ExistingEvent';
import { NewEvent } from './NewEvent';

/** Creates or changes an event where branded kits are handed out. */
export default function EditTavrin({ route }: ScreenProps<'EditTavrin'>) {
  const { edit, item, scheduleType, refresh } = route.params ?? {};
  const rights = useEventRights(route.params);
  const kinds = (useKinds(scheduleType) ?? []).filter(({ commonType }) => commonType === 'tavrin');
  if (!edit || !item) {
    const header = { title: I18n.t('Workshop.newTavrin') };
    return <NewEvent isKit mayPublish={rights.hasRightsToPublic} {...{ route, header, kinds, refresh }} />;
  }
  return <ExistingEvent key={item.workshopCode} isKit from={route.key} {...{ item, kinds, rights, refresh }} />;
}
