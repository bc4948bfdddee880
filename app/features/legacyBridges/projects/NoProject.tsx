import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Shown on pages of a project if none is chosen, or it was deleted. */
export const NoProject = () => (
  <Screen>
    <Empty
      title={I18n.t('netBridgeMng.noProject')}
      action={I18n.t('netBridgeMng.chooseProject')}
      onAction={() => navigate('NetBrideProject')}
    />
  </Screen>
);
