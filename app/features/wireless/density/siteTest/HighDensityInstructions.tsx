import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Phrase } from '#/components/screen/Phrase';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { space, tones, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { PointChooser } from './PointChooser';
import { findTestSsid, getTestPoints, makeTestSsid } from './testPoints';

const words = (key: string) => I18n.t(`highDensity.${key}`);

const NEW_WIFI_DELAY_MS = 5000;

const Instruction = ({ picture, children }: { picture: Drawing; children: ReactNode }) => (
  <Card>
    <View style={styles.instruction}>
      <Picture source={picture} style={styles.picture} />
      {children}
    </View>
  </Card>
);

/** 1: finds an access point and its test Wi-Fi. 2: waits until a new test Wi-Fi is on the air. 3: the user joins it. */
type Step = 1 | 2 | 3;

/**
 * Prepares a test for crowded rooms in three steps: finds an access point that can run it, makes a test Wi-Fi there if
 * it has none and the user agrees, and tells him to join that Wi-Fi.
 */
export default function HighDensityInstructions({ route }: ScreenProps<'HighDensityInstructions'>) {
  const { network, fromNimbo } = route.params;
  useHeader({ title: I18n.t('toolkit.highDensityEnvTesting'), subtitle: network.networkName });
  const [step, setStep] = useState<Step>(1);
  const [points, setPoints] = useState<DeviceRecord[]>([]);
  const [isChoosing, setChoosing] = useState(false);
  const [sn, setSn] = useState('');
  const [ssid, setSsid] = useState('');

  const continueWith = (name: string, nextStep: Step) => {
    setSsid(name);
    setStep(nextStep);
  };
  const makeSsid = useWrite(
    (pointSn: string) => makeTestSsid(network, pointSn),
    [],
    (name) => continueWith(name, 2),
  );
  const findSsid = useWrite(
    async (pointSn: string) => ({ pointSn, name: await findTestSsid(network, pointSn) }),
    [],
    ({ pointSn, name }) => {
      if (name) return continueWith(name, 3);
      ask({
        title: words('createSsidTitle'),
        message: words('createSsidTip'),
        buttons: [
          { text: words('createSsidNo'), style: 'cancel' },
          { text: words('createSsidYes'), onPress: () => makeSsid.run(pointSn) },
        ],
      });
    },
  );
  const choose = (point?: DeviceRecord) => {
    setChoosing(false);
    if (!point || !isOnlineNow(point)) {
      // Read again next time: it may be back online.
      setPoints([]);
      return void toast.fail(words('devOffline'));
    }
    setSn(point.serialNumber);
    findSsid.run(point.serialNumber);
  };
  const offerPoints = (testPoints: DeviceRecord[]) => {
    if (!testPoints.length) return void toast.fail(words('getTestDevZero'));
    setPoints(testPoints);
    if (testPoints.length === 1) choose(testPoints[0]);
    else setChoosing(true);
  };
  const readPoints = useWrite(() => getTestPoints(network), [], offerPoints);

  useEffect(() => {
    if (step !== 2) return;
    const timer = setTimeout(() => setStep(3), NEW_WIFI_DELAY_MS);
    return () => clearTimeout(timer);
  }, [step]);

  const nextButton = (
    <Button
      type="primary"
      loading={readPoints.isBusy || findSsid.isBusy || makeSsid.isBusy}
      onPress={() => (points.length ? offerPoints(points) : readPoints.run())}
    >
      {I18n.t('common.next')}
    </Button>
  );
  const startButton = (
    <Button type="primary" onPress={() => navigate('HighDensityTesting', { network, fromNimbo, sn })}>
      {words('startTest')}
    </Button>
  );
  const ssidInText = { params: { name: `"${ssid}"` }, marks: { name: styles.name } };
  return (
    <Screen
      top={<StepHead steps={[words('stepPoint'), words('stepWifi'), words('stepStart')]} step={step - 1} />}
      foot={{ 1: nextButton, 2: undefined, 3: startButton }[step]}
    >
      {step === 1 ? (
        <Instruction picture={{ kind: 'one', icon: 'ap', mark: { icon: 'fangdajing', tone: 'primary' } }}>
          <Text style={styles.text}>{words('TextStr1')}</Text>
        </Instruction>
      ) : null}
      {step === 2 ? (
        <Instruction picture={{ kind: 'one', icon: 'wifi', mark: { icon: 'timer-refresh', tone: 'warning' } }}>
          <Text style={styles.text}>
            <Phrase text="highDensity.TextStr21" {...ssidInText} />
          </Text>
        </Instruction>
      ) : null}
      {step === 3 ? (
        <Instruction picture={{ kind: 'wifi', name: ssid }}>
          <Text style={styles.text}>
            <Phrase text="highDensity.TextStr31" {...ssidInText} />
          </Text>
          <Text style={[styles.text, styles.hint]}>{words('TextStr33')}</Text>
        </Instruction>
      ) : null}
      <PointChooser isOpen={isChoosing} points={points} onClose={() => setChoosing(false)} onChoose={choose} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  instruction: { alignItems: 'center', gap: space.l, paddingVertical: space.l },
  picture: { width: 240, height: 150 },
  text: { ...type.row, textAlign: 'center' },
  name: { fontWeight: '700' },
  hint: { color: tones.warning.text },
});
