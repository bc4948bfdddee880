import { Consent } from '#/components/form/Consent';
import { Field } from '#/components/screen/Field';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

type Props = {
  checked: boolean;
  onChange: (checked: boolean) => void;
  /** The user has tried to register, so that a missing consent is an error. */
  hasTried: boolean;
};

export const Agreement = ({ hasTried, ...props }: Props) => (
  <Field error={hasTried && !props.checked ? I18n.t('register.assignAgreementTip') : ''}>
    <Consent
      text="register.registerAgree"
      agreement={I18n.t('register.term')}
      onOpen={() => navigate('RegisterXy')}
      {...props}
    />
  </Field>
);
