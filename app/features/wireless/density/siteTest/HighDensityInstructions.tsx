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

type Step = 1 | 2 | 3;

/** Prepares the test for crowded rooms: it needs an access point, and the phone on its test Wi-Fi. */
export default function HighDensityInstructions({ route }: ScreenProps<'HighDensityInstructions'>) {
  const { network, fromNimbo } = route.params;
  useHeader({ title: I18n.t('toolkit.highDensityEnvTesting'), subtitle: network.networkName });
  const [step, setStep] = useState<Step>(1);
  const [points, setPoints] = useState<DeviceRecord[]>([]);
  const [isChoosing, setChoosing] = useState(false);
  const [sn, setSn] = useState('');
  const [ssid, setSsid] = useState('');

  const go = (next: Step, name: string) => {
    setSsid(name);
    setStep(next);
  };
  const make = useWrite(
    (point: string) => makeTestSsid(network, point),
    [],
    (name) => go(2, name),
  );
  const find = useWrite(
    async (point: string) => ({ point, name: await findTestSsid(network, point) }),
    [],
    ({ point, name }) => {
      if (name) return go(3, name);
      ask({
        title: words('createSsidTitle'),
        message: words('createSsidTip'),
        buttons: [
          { text: words('createSsidNo'), style: 'cancel' },
          { text: words('createSsidYes'), onPress: () => make.run(point) },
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
    find.run(point.serialNumber);
  };
  const offer = (foundDevices: DeviceRecord[]) => {
    if (!foundDevices.length) return void toast.fail(words('getTestDevZero'));
    setPoints(foundDevices);
    if (foundDevices.length === 1) choose(foundDevices[0]);
    else setChoosing(true);
  };
  const look = useWrite(() => getTestPoints(network), [], offer);

  useEffect(() => {
    if (step !== 2) return;
    const timer = setTimeout(() => setStep(3), NEW_WIFI_DELAY_MS);
    return () => clearTimeout(timer);
  }, [step]);

  const next = (
    <Button
      type="primary"
      loading={look.isBusy || find.isBusy || make.isBusy}
      onPress={() => (points.length ? offer(points) : look.run())}
    >
      {I18n.t('common.next')}
    </Button>
  );
  const start = (
    <Button type="primary" onPress={() => navigate('HighDensityTesting', { network, fromNimbo, sn })}>
      {words('startTest')}
    </Button>
  );
  const named = { params: { name: `"${ssid}"` }, marks: { name: styles.name } };
  return (
    <Screen
      top={<StepHead steps={[words('stepPoint'), words('stepWifi'), words('stepStart')]} step={step - 1} />}
      foot={step === 1 ? next : step === 3 ? start : undefined}
    >
      {step === 1 ? (
        <Instruction picture={{ kind: 'one', icon: 'ap', mark: { icon: 'fangdajing', tone: 'primary' } }}>
          <Text style={styles.text}>{words('TextStr1')}</Text>
        </Instruction>
      ) : step === 2 ? (
        <Instruction picture={{ kind: 'one', icon: 'wifi', mark: { icon: 'timer-refresh', tone: 'warning' } }}>
          <Text style={styles.text}>
            <Phrase text="highDensity.TextStr21" {...named} />
          </Text>
        </Instruction>
      ) : (
        <Instruction picture={{ kind: 'wifi', name: ssid }}>
          <Text style={styles.text}>
            <Phrase text="highDensity.TextStr31" {...named} />
          </Text>
          <Text style={[styles.text, styles.hint]}>{words('TextStr33')}</Text>
        </Instruction>
      )}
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
