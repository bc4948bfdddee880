import { Notice } from '#/components/screen/Notice';
import { addNoAnswerHint } from '#/core/helpers/phoneWords';
import { replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { FamilyRouter } from './FamilyRouter';
import { ResetPage } from './ResetPage';

/** Tells the user that the router doesn't answer. He can try again, or reset it. */
export default function CreateNetAccessDevFail({ route }: ScreenProps<'CreateNetAccessDevFail'>) {
  const t = I18n.t;
  return (
    <ResetPage title={t('createNet.noaccessDevPageTitle')} heading={t('createNet.noaccssDevTitle')}>
      <Notice
        tone="primary"
        text={addNoAnswerHint(t('createNet.waitBeforeReset'))}
        action={t('createNet.restry')}
        onAction={() => replace('FindDeviceAndCheckNet', route.params)}
      />
      <FamilyRouter />
    </ResetPage>
  );
}
