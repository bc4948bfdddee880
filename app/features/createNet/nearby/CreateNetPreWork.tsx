import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Checkbox } from '#/components/kit/Checkbox';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { back, replace, type ScreenProps, useBackButton } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getPreStep, setPreStep } from './preStep';

const steps: { name: string; picture: Drawing; title: string; text: string }[] = [
  {
    name: 'createNetPreWork.connect',
    picture: { kind: 'chain', nodes: [{ icon: 'router-network' }, { icon: 'access-point' }], links: 'cable' },
    title: 'createNet3.powerDevices',
    text: 'createNet3.powerDevicesText',
  },
  {
    name: 'createNetPreWork.wait',
    picture: { kind: 'wifi', name: '@Tolvar-mXXXX' },
    title: 'createNet3.wifiComes',
    text: 'createNet3.wifiComesText',
  },
];

/**
 * Explains step by step how to prepare the devices, then opens the search for them. The user can skip the steps, and
 * hide them for the next time.
 */
export default function CreateNetPreWork({ route }: ScreenProps<'CreateNetPreWork'>) {
  const t = I18n.t;
  const [step, setStep] = useState(getPreStep);
  const [isHiddenNextTime, setHiddenNextTime] = useState(false);
  const showStep = (newStep: number) => {
    setPreStep(newStep);
    setStep(newStep);
  };
  const goBack = () => (step > 1 ? showStep(step - 1) : back({ key: route.key }));
  useHeader({ title: t('createNetPreWork.preWork'), onBack: goBack });
  useBackButton(goBack);
  const openSearch = useWrite(mayUseWifi, [], (mayScan) => {
    if (!mayScan) return;
    setPreStep(1);
    if (isHiddenNextTime) store.dispatch(appActions.setHideNotice(true));
    replace('FindNetwork');
  });
  const currentStep = steps[step - 1] ?? steps[0];
  const isLast = step >= steps.length;
  return (
    <Screen
      top={<StepHead steps={steps.map(({ name }) => t(name))} step={step - 1} />}
      foot={[
        ...(isLast
          ? []
          : [
              <Button key="skip" disabled={openSearch.isBusy} onPress={() => openSearch.run()}>
                {t('common.skip')}
              </Button>,
            ]),
        <Button
          key="next"
          type="primary"
          loading={openSearch.isBusy}
          onPress={() => (isLast ? openSearch.run() : showStep(step + 1))}
        >
          {t(isLast ? 'createNetPreWork.find' : 'createNetPreWork.next')}
        </Button>,
      ]}
    >
      {currentStep ? (
        <Card style={styles.card}>
          <Picture source={currentStep.picture} style={styles.picture} />
          <Text role="heading" style={[type.title, styles.centred]}>
            {t(currentStep.title)}
          </Text>
          <Text style={[type.text, styles.centred]}>{t(currentStep.text)}</Text>
        </Card>
      ) : null}
      <Checkbox checked={isHiddenNextTime} onChange={({ target }) => setHiddenNextTime(target.checked)}>
        {t('createNetPreWork.dontShow')}
      </Checkbox>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 200 },
  centred: { textAlign: 'center' },
});
