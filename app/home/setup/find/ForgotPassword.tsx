import { I18n } from '#/core/text/I18n';
import { FamilyRouter } from './FamilyRouter';
import { ResetPage } from './ResetPage';

/** Explains how to reset a router whose password is lost. */
export default function ForgotPassword() {
  return (
    <ResetPage title={I18n.t('createNet.forgotPsdPageTitle')} heading={I18n.t('createNet.resetFactory')}>
      <FamilyRouter />
    </ResetPage>
  );
}
