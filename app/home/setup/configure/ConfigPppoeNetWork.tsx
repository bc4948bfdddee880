import { useState } from 'react';
import { Keyboard } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { LateNotice } from '#/components/screen/LateNotice';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { learnAccount } from '#/features/createNet';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { RouterWifiGone } from '../RouterWifiGone';
import { useRouterEntry } from '../useRouterEntry';
import { useRouterWifi } from '../useRouterWifi';
import { dialInSettingsFor, isAccountRefused, ONLY_LINE } from './dialIn';

/**
 * Asks for the account with which the router dials in to the provider, and lets the router try it before the setup goes
 * on. If the provider refuses it, the user can still go on.
 */
export default function ConfigPppoeNetWork({ route }: ScreenProps<'ConfigPppoeNetWork'>) {
  const t = I18n.t;
  const { ssidName, networkData } = route.params;
  const earlierAccount = networkData.networkToJoin?.enteredLines?.[ONLY_LINE] ?? {};
  const [user, setUser] = useRouterEntry(route.params, 'user', () => earlierAccount.user ?? '');
  const [password, setPassword] = useRouterEntry(route.params, 'password', () => earlierAccount.password ?? '');
  const [isChecked, setChecked] = useState(false);
  const [checkedAccount, setCheckedAccount] = useState<{ user: string; password: string }>();
  const wifi = useRouterWifi(ssidName);
  useHeader({ title: t('createNet.configtitle') });

  const openWifiSettings = () => {
    const wanconfig = dialInSettingsFor(networkData, { user, password });
    navigate('ConfigHomeNetWork', { ...route.params, isNeedConfigWan: true, wanconfig });
  };
  const [fault, setFault] = useState<string>();
  const check = useWrite(
    async () => {
      trackEvent(eventRecords.evClickNwPppoeNext);
      if (!(await wifi.isOn(...(networkData.sentSsids ?? [])))) return { isReady: false };
      const isWrong = await isAccountRefused(networkData, { user, password });
      trackEvent(eventRecords.rspPppoeCheck, { success: !isWrong });
      if (isWrong) throw new Error(t('createNet.pppoeRefused'));
      return { isReady: true };
    },
    [],
    ({ isReady }) => {
      if (isReady) openWifiSettings();
    },
    { setFault },
  );
  const copyFromOldRouter = async () => {
    trackEvent(eventRecords.evClickNwPppoeLearn);
    const [mainDevice] = networkData.masterList as [DeviceRecord];
    const account = await learnAccount({ networkData, mainDevice, kestroSid: networkData.kestroUserToken ?? '' });
    if (!account?.user) return;
    setUser(account.user);
    setPassword(account.password ?? '');
  };
  const submit = () => {
    Keyboard.dismiss();
    setChecked(true);
    setCheckedAccount({ user, password });
    if (user.trim() && password) check.run();
  };

  if (wifi.isGone) return <RouterWifiGone ssidName={ssidName} current={wifi.current} onJoined={wifi.dismiss} />;
  return (
    <Screen
      isLocked={check.isBusy}
      foot={
        <Button type="primary" loading={check.isBusy} onPress={submit}>
          {t(check.isBusy ? 'createNet.pppoeChecking' : 'common.next')}
        </Button>
      }
    >
      {fault && checkedAccount?.user === user && checkedAccount.password === password ? (
        <LateNotice tone="danger" text={fault} action={t('createNet.pppoeAnyway')} onAction={openWifiSettings} />
      ) : null}
      <Card>
        <Field
          label={t('createNet.account')}
          required
          error={isChecked && !user.trim() ? t('createNet.inputAccontInfo') : undefined}
        >
          <Input value={user} onChangeText={setUser} placeholder={t('createNet.account')} />
        </Field>
        <Field
          label={t('createNet.password')}
          required
          help={t('createNet.pppoeFgTips')}
          error={isChecked && !password ? t('createNet.pppoePasswordMissing') : undefined}
        >
          <Input value={password} onChangeText={setPassword} secureTextEntry placeholder={t('createNet.password')} />
        </Field>
      </Card>
      <Button type="text" disabled={check.isBusy} onPress={() => void copyFromOldRouter()}>
        {t('createNet.pppoeLearnTips')}
      </Button>
    </Screen>
  );
}
