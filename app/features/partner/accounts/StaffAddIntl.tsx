import { useState } from 'react';
import { Keyboard, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { checkEmail } from '#/model/validators';
import { getWorkpostList, type WorkPost } from './partnerCalls';
import { addSubAccount, SUB_ACCOUNTS_KEY } from './subAccounts';
import { WorkPostField } from './WorkPostField';

/** Adds a sub-account that hasn't applied. */
export default function StaffAddIntl({ route }: ScreenProps<'StaffAddIntl'>) {
  useHeader({ title: I18n.t('Partner.bindMember') });
  const query = useRead(['work posts'], getWorkpostList);
  return <ReadingScreen query={query}>{({ data = [] }) => <AddForm route={route} posts={data} />}</ReadingScreen>;
}

/** A form on which the owner of a master account adds a sub-account, by its mail address and the person's job. */
function AddForm({ route, posts }: Pick<ScreenProps<'StaffAddIntl'>, 'route'> & { posts: WorkPost[] }) {
  const t = I18n.t;
  const [email, setEmail] = useState('');
  const [workPostCode, setCode] = useState(posts[0]?.workPostCode ?? '');
  const [error, setError] = useState('');
  /** Whether the form is unchanged since it was sent. */
  const [isSent, setSent] = useState(false);
  const [fault, setFault] = useState<string>();
  const adding = useWrite(
    addSubAccount,
    [SUB_ACCOUNTS_KEY],
    () => {
      toast.showCenterTips(t('Partner.memberBound'), 2000);
      back(route);
    },
    { setFault },
  );
  const submit = () => {
    Keyboard.dismiss();
    const isMail = checkEmail(email);
    setError(isMail ? '' : t('RegisterIntl.invalidEmail'));
    setSent(isMail);
    if (isMail) adding.run({ subUserId: email, workPostCode });
  };
  return (
    <Screen
      foot={
        email ? (
          <Button type="primary" loading={adding.isBusy} onPress={submit}>
            {t('Partner.bind')}
          </Button>
        ) : undefined
      }
    >
      <Card>
        <Field label={t('Partner.subAccount')} error={isSent ? fault : error}>
          <Input
            value={email}
            onChangeText={(text) => {
              setEmail(text);
              setError('');
              setSent(false);
            }}
            editable={!adding.isBusy}
            placeholder={t('Partner.subAccountPlaceholder')}
            keyboardType="email-address"
            clear
          />
        </Field>
        <Text style={type.note}>{t('staffCompany.registerFirst')}</Text>
        <WorkPostField posts={posts} code={workPostCode} disabled={adding.isBusy} onChoose={setCode} />
      </Card>
    </Screen>
  );
}
