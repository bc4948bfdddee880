import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useKinds } from '../kinds';
import { useEventRights } from '../rights';
import { NewEvent } from './NewEvent';

function Waiting({ title }: { title: string }) {
  useHeader({ title });
  return (
    <Screen>
      <Skeleton kind="rows" rows={5} />
    </Screen>
  );
}

/**
 * Shows the form for a new workshop, as soon as the kinds of workshops are read. A button leads to the earlier ones.
 */
export default function CreateWorkshop({ route }: ScreenProps<'CreateWorkshop' | 'EditWorkshop'>) {
  const t = I18n.t;
  const { params } = route;
  const { isCseUser, hasRightsToPublic } = useEventRights(params);
  const kinds = useKinds();
  const goToHistory = () => navigate('WorkshopList', { isCseUser, hasRightsToPublic });
  const title = t('Workshop.newWorkshop');
  if (!kinds) return <Waiting title={title} />;
  return (
    <NewEvent
      route={route}
      header={{ title, right: { label: t('Workshop.history'), icon: 'lishi', onPress: goToHistory } }}
      kinds={kinds.filter(({ commonType }) => commonType === 'workshop')}
      mayPublish={hasRightsToPublic}
      refresh={params?.refresh}
    />
  );
}
