import { I18n } from '#/core/text/I18n';
import { FamilyRouter } from './FamilyRouter';
import { ResetPage } from './ResetPage';

/** The router's password is lost, so the router has to be reset. */
export default function ForgotPassword() {
  return (
    <ResetPage title={I18n.t('createNet.forgotPsdPageTitle')} heading={I18n.t('createNet.resetFactory')}>
      <FamilyRouter />
    </ResetPage>
  );
}
