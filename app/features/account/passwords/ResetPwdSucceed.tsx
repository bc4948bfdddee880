import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { DonePage } from '../shared/DonePage';

export default function ResetPwdSucceed() {
  useHeader({ title: I18n.t('account.resetPassword') });
  return (
    <DonePage
      icon="weixiao-"
      title={I18n.t('account.gongXi')}
      lines={() => [I18n.t('account.modPwdOk')]}
      button={I18n.t('account.loginLabel')}
    />
  );
}
