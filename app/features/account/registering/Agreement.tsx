import { Consent } from '#/components/form/Consent';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

type Props = { checked: boolean; onChange: (checked: boolean) => void };

export const Agreement = (props: Props) => (
  <Consent
    text="register.registerAgree"
    agreement={I18n.t('register.term')}
    onOpen={() => navigate('RegisterXy')}
    {...props}
  />
);
