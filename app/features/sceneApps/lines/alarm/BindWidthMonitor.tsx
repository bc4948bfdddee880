import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n, numberText, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { SaveFoot } from '#/features/netSettings';
import type { WanLine } from '#/services/cloud/monitor';
import { lineTitle, readLines, UNKNOWN } from '../internetLines';
import { alarmKey, type LineAlarm, readAlarm, setAlarm } from './lineAlarm';
import { isThreshold, MAX_MINUTES, ratesAt } from './threshold';

type Props = ScreenProps<'BindWidthMonitor'>;
type Opened = { alarm: LineAlarm; gatewayRateData: WanLine[] };

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('bandWidthMonitor.paramSet'),
  subtitle: params.network.networkName,
});

/** Sets the threshold from which the cloud warns that an Internet line is nearly full. */
export default function BindWidthMonitor({ route }: Props) {
  const { network } = route.params;
  useHeader(headOf(route));
  const query = useRead<Opened>([...alarmKey(network), route.key], async () => {
    const [alarm, { lines }] = await Promise.all([readAlarm(network), readLines(network)]);
    return { alarm, gatewayRateData: lines };
  });
  return (
    <ReadingScreen query={query} failure={I18n.t('bandWidthMonitor.getWarnListFail')}>
      {(opened) => <ThresholdForm route={route} opened={opened} />}
    </ReadingScreen>
  );
}

const DEFAULT_THRESHOLD = { continuousNum: 5, percentage: 80 };

function ThresholdForm({ route, ...read }: { route: Props['route']; opened: Opened }) {
  const t = I18n.t;
  const { network, loadData } = route.params;
  const [{ alarm, gatewayRateData }] = useState(read.opened);
  const { isOn, ...before } = alarm;
  const [continuousNum, setContinuousNum] = useState(`${before.continuousNum ?? DEFAULT_THRESHOLD.continuousNum}`);
  const [percentage, setPercentage] = useState(`${before.percentage ?? DEFAULT_THRESHOLD.percentage}`);
  const [isChecked, setChecked] = useState(false);
  const faults = {
    continuousNum: isThreshold(continuousNum, MAX_MINUTES)
      ? undefined
      : t('bandWidthMonitor.wholeNumber', { most: MAX_MINUTES }),
    percentage: isThreshold(percentage, 100) ? undefined : t('bandWidthMonitor.wholeNumber', { most: 100 }),
  };
  const threshold = { continuousNum: Number(continuousNum), percentage: Number(percentage) };
  const [opened] = useState(threshold);
  const { base, noteTry, hasTried } = useFormBaseline(threshold, before);
  const changes = changedIn(threshold, base);
  const [fault, setFault] = useState<string>();
  const save = useWrite(
    async () => {
      noteTry();
      await setAlarm(network, changes);
      loadData?.();
    },
    alarmKey(network),
    () => {
      toast.success(t('common.saveConfigOk'));
      back(route);
    },
    { name: `line alarm ${network.lnid}`, setFault },
  );
  const onSave = () => {
    setChecked(true);
    if (!faults.continuousNum && !faults.percentage) save.run();
  };
  const isSame = isOn && !Object.keys(changes).length;
  // "Save" also switches the alarm on, even with the proposed threshold.
  const isEdited = hasTried() ? !isSame : !CompareTwoObj(threshold, opened);
  const lookOnly = lookOnlyNote(network);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isEdited && !lookOnly && !save.isBusy) });
  return (
    <Screen
      isLocked={save.isBusy}
      foot={lookOnly ?? <SaveFoot fault={fault} isBusy={save.isBusy} disabled={isSame} onSave={onSave} />}
    >
      <Text style={type.text}>{t('bandWidthMonitor.warnThresholdConfTxt')}</Text>
      <Card title={t('bandWidthMonitor.warnRule')}>
        <Field label={t('bandWidthMonitor.overThreshold')} error={isChecked ? faults.percentage : undefined}>
          <Input
            value={percentage}
            onChangeText={setPercentage}
            keyboardType="number-pad"
            maxLength={3}
            unit={t('bandWidthMonitor.percentageBandWidth')}
          />
        </Field>
        <Field label={t('bandWidthMonitor.bandWidthContinuous')} error={isChecked ? faults.continuousNum : undefined}>
          <Input
            value={continuousNum}
            onChangeText={setContinuousNum}
            keyboardType="number-pad"
            maxLength={4}
            unit={t('bandWidthMonitor.minutes')}
          />
        </Field>
      </Card>
      {gatewayRateData.length ? (
        <Rows title={t('bandWidthMonitor.outBandWidth')} note={t('bandWidthMonitor.bandWidthHint')}>
          {gatewayRateData.map((line) => {
            const rates = faults.percentage ? undefined : ratesAt(line, Number(percentage));
            return (
              <Row
                key={lineTitle(line)}
                title={lineTitle(line)}
                value={`↑${numberText(rates?.upload ?? UNKNOWN)} ↓${withUnit(rates?.download ?? UNKNOWN, 'Mbps')}`}
              />
            );
          })}
        </Rows>
      ) : null}
    </Screen>
  );
}
