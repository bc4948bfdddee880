import { Notice } from '#/components/screen/Notice';
import { replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ResetPage } from './ResetPage';

/** The router can't be spoken to. */
export default function CreateNetAccessDevFail({ route }: ScreenProps<'CreateNetAccessDevFail'>) {
  const t = I18n.t;
  return (
    <ResetPage title={t('createNet.noaccessDevPageTitle')} heading={t('createNet.noaccssDevTitle')}>
      <Notice
        tone="primary"
        text={t('createNet.waitBeforeReset')}
        action={t('createNet.restry')}
        onAction={() => replace('FindDeviceAndCheckNet', route.params)}
      />
    </ResetPage>
  );
}
