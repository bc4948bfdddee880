import { Consent } from '#/components/form/Consent';
import { Urls } from '#/core/constants/Urls';
import { push } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

type Props = { checked: boolean; onChange: (checked: boolean) => void };

export function PrivacyConsent(props: Props) {
  const title = I18n.t('homeLogin.privateTwo');
  const open = () => push('OvraViewCommon', { url: Urls.privacyUrl, title });
  return <Consent text="homeLogin.privateOne" agreement={title} onOpen={open} {...props} />;
}
