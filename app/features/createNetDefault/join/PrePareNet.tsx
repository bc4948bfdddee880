import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { Preparation } from '#/features/createNet';

/** The first step to a new project. */
export default function PrePareNet({ route }: ScreenProps<'PrePareNet'>) {
  const goOn = (isBridge: boolean) =>
    navigate('PrePareNetWifi', { isNeedListenPing: false, ...route.params, isBridge });
  return <Preparation title={I18n.t('createNet2.addProj')} onReady={goOn} />;
}
