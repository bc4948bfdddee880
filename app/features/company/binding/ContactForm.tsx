import { useState } from 'react';
import { Keyboard } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import type { EventRecord } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { phoneDigits } from '#/features/account';
import { checkEmail, isPureNumbers } from '#/model/validators';
import { type RequestKind, sendRequest } from './relations';

type Props = {
  route: { key: string };
  kind: RequestKind;
  label: string;
  /** Explains what the contact does for the user. */
  help?: string;
  placeholder: string;
  /** The error for an empty field. */
  emptyFault: string;
  sendLabel: string;
  sendingLabel: string;
  successText: string;
  event: EventRecord;
};

/** In the domestic edition people sign in with a phone number, elsewhere with a mail address. */
const faultOf = (contact: string) => {
  if (Constant.isIntlVersion()) return checkEmail(contact) ? '' : I18n.t('staffCompany.phoneErrTip');
  return isPureNumbers(contact) ? '' : I18n.t('userBind.phoneErrTip');
};

/**
 * A form with which the user sends a request to another user, by his phone number or, outside of China, his mail
 * address. `kind`: what he asks for.
 */
export function ContactForm({
  route,
  kind,
  label,
  help,
  placeholder,
  emptyFault,
  sendLabel,
  sendingLabel,
  successText,
  event,
}: Props) {
  const isIntl = Constant.isIntlVersion();
  const [contact, setContact] = useState('');
  const [error, setError] = useState('');
  /** Whether the field is unchanged since it was sent. */
  const [isSent, setSent] = useState(false);
  const [requestFault, setRequestFault] = useState<string>();
  const request = useWrite(
    (newContact: string) => sendRequest(kind, newContact),
    [kind.key],
    () => {
      toast.showCenterTips(successText, 4000);
      back(route);
    },
    { setFault: setRequestFault },
  );
  const change = (typedText: string) => {
    const text = isIntl ? typedText : phoneDigits(typedText);
    setContact(text);
    // An incomplete mail address is not wrong yet, but a letter in a phone number is.
    setError(isIntl || !text ? '' : faultOf(text));
    setSent(false);
  };
  const submit = () => {
    Keyboard.dismiss();
    const fault = contact ? faultOf(contact) : emptyFault;
    setError(fault);
    setSent(!fault);
    if (fault) return;
    trackEvent(event);
    request.run(contact);
  };
  return (
    <Screen
      foot={
        <Button type="primary" loading={request.isBusy} onPress={submit}>
          {request.isBusy ? sendingLabel : sendLabel}
        </Button>
      }
    >
      <Card>
        <Field label={label} help={help} error={isSent ? requestFault : error}>
          <Input
            value={contact}
            onChangeText={change}
            editable={!request.isBusy}
            placeholder={placeholder}
            keyboardType={isIntl ? 'email-address' : 'number-pad'}
            returnKeyType="send"
            onSubmitEditing={submit}
            clear
          />
        </Field>
      </Card>
    </Screen>
  );
}
