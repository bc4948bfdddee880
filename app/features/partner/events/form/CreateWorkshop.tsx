import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useKinds } from '../kinds';
import { useEventRights } from '../rights';
import { NewEvent } from './NewEvent';

export default function CreateWorkshop({ route: { params } }: ScreenProps<'CreateWorkshop' | 'EditWorkshop'>) {
  const t = I18n.t;
  const { isCseUser, hasRightsToPublic } = useEventRights(params);
  const kinds = useKinds();
  const goToHistory = () => navigate('WorkshopList', { isCseUser, hasRightsToPublic });
  useHeader({
    title: t('Workshop.newWorkshop'),
    right: { label: t('Workshop.history'), icon: 'lishi', onPress: goToHistory },
  });
  if (!kinds) {
    return (
      <Screen>
        <Skeleton kind="rows" rows={5} />
      </Screen>
    );
  }
  return (
    <NewEvent
      kinds={kinds.filter(({ commonType }) => commonType === 'workshop')}
      mayPublish={hasRightsToPublic}
      refresh={params?.refresh}
    />
  );
}
