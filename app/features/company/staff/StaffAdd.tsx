import { useState } from 'react';
import { Keyboard, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { validatePhone } from '#/core/helpers/validate';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { phoneDigits } from '#/features/account';
import { checkEmail } from '#/model/validators';
import { addMember } from '../teamCalls';

/**
 * Returns what is wrong with the mail address or, in the domestic edition, with the phone number. Empty if it is right.
 */
const faultOf = (account: string): string => {
  if (Constant.isIntlVersion()) return checkEmail(account) ? '' : I18n.t('staffCompany.phoneErrTip');
  return validatePhone(account, 'phone').message;
};

/**
 * Lets the user invite people into his company, one after the other, by their phone number or, in the international
 * edition, their mail address. An error, in the address or from the cloud, stands below the field until he types on.
 */
export default function StaffAdd({ route }: ScreenProps<'staffAdd'>) {
  const t = I18n.t;
  const { title, getTeamList } = route.params ?? {};
  const isIntl = Constant.isIntlVersion();
  useHeader({ title: title || t('staffCompany.staffManage') });
  const [account, setAccount] = useState('');
  /** What is wrong with the address, or why the invitation could not be sent. */
  const [fault, setFault] = useState<string>();
  const invite = async (bindPhone: string) => {
    const message = await writeAndVerify(async () => (await ensureSuccess(addMember({ bindPhone }))).msg);
    getTeamList?.();
    return message;
  };
  const showSuccess = (message = '') => {
    toast.showCenterTips(message, isIntl ? 4000 : 2000);
    setAccount('');
  };
  const invitation = useWrite(invite, [], showSuccess, { setFault });
  const send = () => {
    const typedAccount = account.trim();
    Keyboard.dismiss();
    trackEvent(eventRecords.teamMemberAdd);
    const accountFault = faultOf(typedAccount);
    if (accountFault) setFault(accountFault);
    else invitation.run(typedAccount);
  };
  return (
    <Screen
      foot={
        account ? (
          <Button type="primary" loading={invitation.isBusy} onPress={send}>
            {t('staffCompany.sendRevite')}
          </Button>
        ) : undefined
      }
    >
      <Card>
        <Field label={t('staffCompany.staffAccount')} error={fault}>
          <Input
            value={account}
            onChangeText={(text) => {
              setAccount(isIntl ? text : phoneDigits(text));
              setFault(undefined);
            }}
            editable={!invitation.isBusy}
            placeholder={t(isIntl ? 'staffCompany.mailTips' : 'staffCompany.phoneTips')}
            keyboardType={isIntl ? 'email-address' : 'number-pad'}
            returnKeyType="send"
            onSubmitEditing={() => account && send()}
            clear
          />
        </Field>
        <Text style={type.note}>{sentences(t('staffCompany.inviteHelp'), t('staffCompany.registerFirst'))}</Text>
      </Card>
    </Screen>
  );
}
