import { I18n } from '#/core/text/I18n';
import { FamilyRouter } from './FamilyRouter';
import { ResetPage } from './ResetPage';

/** Nobody knows the router's password any more. */
export default function ForgotPassword() {
  return (
    <ResetPage title={I18n.t('createNet.forgotPsdPageTitle')} heading={I18n.t('createNet.resetFactory')}>
      <FamilyRouter />
    </ResetPage>
  );
}
