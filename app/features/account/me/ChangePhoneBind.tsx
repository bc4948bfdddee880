import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Input, type InputProps } from '#/components/screen/Input';
import { LateNotice } from '#/components/screen/LateNotice';
import { Rows } from '#/components/screen/Rows';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { Screen } from '#/components/screen/Screen';
import { hairline, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n, withUnit } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import { getVerifyCodeForBindPhone } from '#/services/cloud/accountInfo';
import { isPhoneNumber, phoneDigits } from '../shared/accountRules';
import { demandDone } from '../shared/refusals';
import { useAccountState } from '../shared/useAccountState';
import { useFieldOrder } from '../shared/useFieldOrder';
import { bindingsKey, linkPhone, useBindings } from './bindings';

const FieldRow = ({ label, right, ...input }: InputProps & { label: string; right?: ReactNode }) => (
  <View style={styles.line}>
    <Text style={styles.label}>{label}</Text>
    <Input {...input} accessibilityLabel={label} style={styles.input} unit={right} />
  </View>
);

/**
 * Links another phone number to the account. The user first requests a code, which is sent to that number, and enters
 * it.
 */
export default function ChangePhoneBind() {
  const t = I18n.t;
  useHeader({ title: t('account.bindNewPhone') });
  const account = useAccountState('nimboAuth')?.account;
  const { data } = useBindings(account);
  const [phone, setPhone] = useState('');
  const [captcha, setCaptcha] = useState('');
  const { secondsLeft, start: startCountdown } = useCountdown();

  /** The number that was last sent with a code. If the answer was lost, it may be linked already. */
  const sentPhone = useRef<string>(undefined);
  const phoneFault = () => {
    if (!isPhoneNumber(phone)) return t('NetSend.errorPhone');
    return phone === data?.phone && phone !== sentPhone.current ? t('account.ownPhone') : undefined;
  };
  const demandPhone = () => {
    const fault = phoneFault();
    if (fault) throw new Error(fault);
  };
  const [codeFault, setCodeFault] = useState<string>();
  const requestCode = useWrite(
    async () => {
      demandPhone();
      trackEvent(eventRecords.evClickGetVerifyCode);
      demandDone(await getVerifyCodeForBindPhone(phone));
      toast.showCenterTips(t('account.codeSent', { phone }));
    },
    [],
    startCountdown,
    { setFault: setCodeFault },
  );
  const [bindingFault, setBindingFault] = useState<string>();
  const linkNumber = useWrite(
    async () => {
      demandPhone();
      if (!captcha) throw new Error(t('account.inputCaptcha'));
      sentPhone.current = phone;
      await linkPhone(phone, captcha);
      trackEvent(eventRecords.evBindPhone);
      toast.showCenterTips(t('account.phoneBound'));
    },
    bindingsKey(account),
    () => back(),
    { setFault: setBindingFault },
  );
  const isWaiting = secondsLeft > 0 || requestCode.isBusy || linkNumber.isBusy;
  const faults = [...new Set([codeFault, bindingFault])].filter(Boolean).join('\n');
  const field = useFieldOrder(2, () => linkNumber.run());

  return (
    <Screen>
      <Text style={styles.tip}>
        {data?.phone ? `${t('account.phoneNow', { phone: data.phone })}\n` : ''}
        {t('account.sendsCode')}
      </Text>
      <Rows>
        <FieldRow
          label={t('account.newPhone')}
          value={phone}
          onChangeText={(text) => {
            setPhone(phoneDigits(text));
            setCodeFault(undefined);
            setBindingFault(undefined);
          }}
          editable={!requestCode.isBusy && !linkNumber.isBusy}
          placeholder={t('account.phoneDigits')}
          keyboardType="phone-pad"
          autoComplete="tel"
          right={
            <Press
              reach={12}
              disabled={isWaiting}
              aria-busy={requestCode.isBusy}
              aria-label={
                secondsLeft > 0
                  ? `${t('account.sendAgainTips')} (${withUnit(secondsLeft, t('common.second'))})`
                  : t('account.getCaptchaTips')
              }
              onPress={() => requestCode.run()}
            >
              <Text style={[styles.action, isWaiting && styles.waits]}>
                {secondsLeft > 0 ? withUnit(secondsLeft, t('common.second')) : t('account.getCaptchaTips')}
              </Text>
            </Press>
          }
          {...field(0)}
        />
        <FieldRow
          label={t('account.captcha')}
          value={captcha}
          onChangeText={(text) => {
            setCaptcha(text.trim());
            // What is wrong with the number stays.
            setBindingFault((fault) =>
              fault === phoneFault() || fault === t('account.phoneTaken') ? fault : undefined,
            );
          }}
          editable={!linkNumber.isBusy}
          placeholder={t('account.inputCaptcha')}
          keyboardType="number-pad"
          autoComplete="one-time-code"
          {...field(1)}
        />
      </Rows>
      {faults ? <LateNotice tone="danger" text={faults} {...recoveryAction({ message: faults })} /> : null}
      <Button
        type="primary"
        loading={linkNumber.isBusy}
        disabled={requestCode.isBusy}
        onPress={() => linkNumber.run()}
        style={styles.button}
      >
        {t('account.bindPhone')}
      </Button>
      <View style={styles.help}>
        <Text style={type.note}>{t('account.noCode')}</Text>
        <Press reach={14} onPress={() => navigate('Suggestion')}>
          <Text style={styles.link}>{t('account.askForHelp')}</Text>
        </Press>
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  tip: { ...type.text, color: Colors.text2, paddingHorizontal: space.xs },
  line: {
    ...hairline,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    marginHorizontal: space.l,
    minHeight: 52,
  },
  label: { ...type.row, width: 68 },
  input: { flex: 1, borderWidth: 0, paddingHorizontal: 0, boxShadow: 'none' },
  action: { ...type.label, color: Colors.primary5 },
  waits: { color: Colors.text3 },
  button: { marginTop: space.s },
  help: { flexDirection: 'row', justifyContent: 'center', gap: space.xs },
  link: { ...type.note, color: Colors.primary5, fontWeight: '600' },
});
