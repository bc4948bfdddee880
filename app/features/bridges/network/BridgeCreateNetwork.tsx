import { useState } from 'react';
import { Keyboard } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { checkKestroPassword } from '#/core/helpers/validate';
import { back, navigate, replace, type ScreenProps, useBackButton } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n, withUnit } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import { networkKey } from '#/model/readKeys';
import { validateName } from '#/model/validateName';
import { createNetAndConfig, Unfinished } from './createNetAndConfig';

const USUAL_DURATION_SECONDS = 30;

/** Asks for the name and the password of a new project of wireless bridges, and creates it. */
export default function BridgeCreateNetwork({ route }: ScreenProps<'BridgeCreateNetwork'>) {
  const t = I18n.t;
  const { params } = route;
  const [password, setPassword] = useState(params.begun?.networkMgrPwd ?? '');
  // Not trimmed: a blank at the end may precede another word.
  const [typedName, setTypedName] = useState(params.begun?.networkName ?? '');
  const networkName = typedName.trim();
  const [isChecked, setChecked] = useState(false);
  const countdown = useCountdown(USUAL_DURATION_SECONDS);

  /** Creates the project and opens it. If that fails for good, says why and leads back to the home. */
  const create = useWrite(
    async () => {
      try {
        return await createNetAndConfig(params, networkName, password);
      } catch (error) {
        if (error instanceof Canceled) throw error;
        trackEvent(eventRecords.evBridgeCreateResult, { result: reasonOf(error), isCloud: false });
        // The user can continue from here.
        if (error instanceof Unfinished) throw error;
        ask({
          title: t('createNet2.alertTitle'),
          message: `${t('netBridgeMng.configurationCannotSent')}\n${reasonOf(error)}`,
          buttons: [{ text: t('common.gotit'), onPress: () => navigate('HomeTabs') }],
          cancelable: false,
        });
      }
    },
    networkKey(params.network),
    (network) => network && replace('BridgeNetworkDetail', { network, fromNimbo: false }),
    { name: `create ${params.network.lnid}` },
  );
  useHeader({ title: t('netBridgeMng.createBridgeProject'), noBack: create.isBusy });
  useBackButton(() => {
    if (!create.isBusy) back(route);
  });

  const faults = { name: validateName(networkName).message, password: checkKestroPassword(password).msg };
  const shownFaults = isChecked ? faults : undefined;
  const finish = () => {
    Keyboard.dismiss();
    setChecked(true);
    if (faults.name || faults.password) return;
    trackEvent(eventRecords.evBridgeCreateNetwork, params.begun ? 'again' : 'new');
    countdown.start();
    create.run();
  };

  if (create.isBusy) {
    return (
      <Screen>
        <RunProgress
          figure={countdown.secondsLeft ? withUnit(countdown.secondsLeft, I18n.t('common.second')) : undefined}
          title={t('netBridgeMng.createAProject')}
          note={t('createNet2.holdOn')}
          needsPhone
        />
      </Screen>
    );
  }
  const inputProps = { clear: true, selectTextOnFocus: true, returnKeyType: 'done' } as const;
  return (
    <Screen
      foot={
        <Button type="primary" onPress={finish}>
          {t('common.complete')}
        </Button>
      }
    >
      <Card title={t('createNet2.projConifg')}>
        <Field
          label={t('netBridgeMng.bridgeManagementPassword')}
          help={`${t('createNet.devicePwdLimitTip')}\n${t('netBridgeMng.bridgeManagementPasswordHelp')}`}
          error={shownFaults?.password}
        >
          <Input
            {...inputProps}
            secureTextEntry
            value={password}
            onChangeText={setPassword}
            placeholder={t('netBridgeMng.enterTheBridgeManagementPassword')}
          />
        </Field>
        <Field label={t('createNet.projectName')} error={shownFaults?.name}>
          <Input
            {...inputProps}
            value={typedName}
            onChangeText={setTypedName}
            placeholder={t('createNet2.needCustmoerNameLocation')}
          />
        </Field>
      </Card>
    </Screen>
  );
}
