import { useHeader } from '#/components/header/useHeader';
import { useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { DonePage } from '../shared/DonePage';
import { openLogin } from '../shared/session';

/** Tells the user that he has registered, and signs him in at one tap. Back leads to the login. */
export default function RegisterSucceed() {
  useHeader({ title: I18n.t('register.succeed'), hidden: true });
  useBackButton(openLogin);
  return (
    <DonePage
      icon="chenggong"
      title={I18n.t('register.succeed')}
      lines={(account) => [labelled(I18n.t('register.yourAccount'), account), I18n.t('RegisterIntl.successTip1')]}
      button={I18n.t('RegisterIntl.tryLogin')}
      other={{ text: I18n.t('common.back'), onPress: openLogin }}
    />
  );
}
