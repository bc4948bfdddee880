import { useState } from 'react';
import { Keyboard } from 'react-native';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { checkEmail } from '#/model/validators';
import { APPLICATION_KEY, type Application, applyToMaster, checkMaster, riskOf } from './application';
import type { PartnerRoleInfo, WorkPost } from './partnerCalls';
import { WorkPostField } from './WorkPostField';

type Props = {
  role: PartnerRoleInfo;
  posts: WorkPost[];
  /** The account that refused the user before. */
  master?: string;
};

/**
 * A form on which the user applies to become a sub-account of another account, the master account, with his job and his
 * reason. The master account is checked first, then he has to confirm.
 */
export function ApplicationForm({ role, posts, master = '' }: Props) {
  const t = I18n.t;
  const [form, setForm] = useState<Application>({
    master,
    workPostCode: posts[0]?.workPostCode ?? '',
    reason: '',
  });
  const [error, setError] = useState('');
  const [fault, setFault] = useState<string>();
  const sending = useWrite(
    applyToMaster,
    [APPLICATION_KEY],
    () => toast.showCenterTips(t('Partner.applySuccess'), 2000),
    {
      setFault,
    },
  );
  const [checkingFault, setCheckingFault] = useState<string>();
  const checking = useWrite(
    async (application: Application) => {
      await checkMaster(application.master);
      return application;
    },
    [],
    (application) => askToConfirm(riskOf(role), () => sending.run(application)),
    { setFault: setCheckingFault },
  );
  const isBusy = checking.isBusy || sending.isBusy;
  const change = (changes: Partial<Application>) => {
    setForm({ ...form, ...changes });
    setFault(undefined);
  };
  const changeMaster = (newMaster: string) => {
    change({ master: newMaster });
    setError('');
    setCheckingFault(undefined);
  };
  const submit = () => {
    Keyboard.dismiss();
    const isMail = checkEmail(form.master);
    setError(isMail ? '' : t('RegisterIntl.invalidEmail'));
    if (isMail) checking.run(form);
  };
  return (
    <Screen
      foot={
        form.master ? (
          <Button type="primary" loading={isBusy} onPress={submit}>
            {t('Partner.bind')}
          </Button>
        ) : undefined
      }
    >
      <Card>
        <Field label={t('Partner.masterAccount')} error={checkingFault || error}>
          <Input
            value={form.master}
            onChangeText={changeMaster}
            editable={!isBusy}
            placeholder={t('Partner.masterAccountPlaceholder')}
            keyboardType="email-address"
            maxLength={128}
            clear
          />
        </Field>
        <WorkPostField
          posts={posts}
          code={form.workPostCode}
          disabled={isBusy}
          onChoose={(workPostCode) => change({ workPostCode })}
        />
        <Field label={t('Partner.reason')}>
          <Input
            value={form.reason}
            onChangeText={(reason) => change({ reason })}
            editable={!isBusy}
            placeholder={t('Partner.applyReason')}
            maxLength={255}
            autoCapitalize="sentences"
            clear
          />
        </Field>
      </Card>
      {fault ? <Notice tone="danger" text={fault} /> : null}
    </Screen>
  );
}
