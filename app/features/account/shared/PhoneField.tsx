import { tell } from '#/components/overlay/tell';
import { Field } from '#/components/screen/Field';
import { Input, type InputProps } from '#/components/screen/Input';
import type { Creator } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import { isPhoneNumber, phoneDigits } from './accountRules';
import { CodeButton } from './CodeButton';
import { mayUseNetwork } from './mayUseNetwork';
import { useAccountState } from './useAccountState';

type Props = Omit<InputProps, 'value' | 'onChangeText'> & {
  value: string;
  onChangeText: (phone: string) => void;
  /** The action that sends a code to the number. */
  sendCode: Creator;
};

/**
 * A field for the account's phone number, with a button that sends a code to it. After a failure, another code can be
 * requested at once.
 */
export function PhoneField({ value, onChangeText, sendCode, ...input }: Props) {
  const t = I18n.t;
  const countdown = useCountdown();
  const smsMsg = useAccountState('smsMsg');
  const secondsLeft = smsMsg === 'failed' ? 0 : countdown.secondsLeft;

  const requestCode = async () => {
    if (!(await mayUseNetwork())) return;
    if (!isPhoneNumber(value)) return tell('common.notice', t('register.phoneNumError'));
    countdown.start();
    store.dispatch(sendCode(value));
  };

  return (
    <Field
      label={t('account.phoneNumber')}
      // Busy also for a request that a closed form has started.
      extra={<CodeButton secondsLeft={secondsLeft} busy={smsMsg === '' && !secondsLeft} onPress={requestCode} />}
    >
      <Input
        value={value}
        onChangeText={(text) => onChangeText(phoneDigits(text))}
        placeholder={t('login.inputPhone')}
        keyboardType="phone-pad"
        autoComplete="tel"
        {...input}
      />
    </Field>
  );
}
