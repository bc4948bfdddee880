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
type AlarmData = { alarm: LineAlarm; lines: WanLine[] };

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('bandWidthMonitor.paramSet'),
  subtitle: params.network.networkName,
});

/** Sets the threshold from which the cloud warns that an Internet line is nearly full. */
export default function BindWidthMonitor({ route }: Props) {
  const { network } = route.params;
  useHeader(headOf(route));
  const query = useRead<AlarmData>([...alarmKey(network), route.key], async () => {
    const [alarm, { lines }] = await Promise.all([readAlarm(network), readLines(network)]);
    return { alarm, lines };
  });
  return (
    <ReadingScreen query={query} failure={I18n.t('bandWidthMonitor.getWarnListFail')}>
      {(data) => <ThresholdForm route={route} data={data} />}
    </ReadingScreen>
  );
}

const DEFAULT_THRESHOLD = { continuousNum: 5, percentage: 80 };

/**
 * Lets the user set how full an Internet line has to be, and for how many minutes, until the cloud warns him. Shows the
 * speeds that this means for each line. Saving also switches the warnings on. The form keeps the data with which it was
 * opened.
 */
function ThresholdForm({ route, data }: { route: Props['route']; data: AlarmData }) {
  const t = I18n.t;
  const { network, loadData } = route.params;
  const [{ alarm, lines }] = useState(data);
  const { isOn, ...savedThreshold } = alarm;
  const [continuousNum, setContinuousNum] = useState(
    `${savedThreshold.continuousNum ?? DEFAULT_THRESHOLD.continuousNum}`,
  );
  const [percentage, setPercentage] = useState(`${savedThreshold.percentage ?? DEFAULT_THRESHOLD.percentage}`);
  const [hasPressedSave, setPressedSave] = useState(false);
  const faultOf = (text: string, most: number) =>
    isThreshold(text, most) ? undefined : t('bandWidthMonitor.wholeNumber', { most });
  const faults = { continuousNum: faultOf(continuousNum, MAX_MINUTES), percentage: faultOf(percentage, 100) };
  const threshold = { continuousNum: Number(continuousNum), percentage: Number(percentage) };
  const [firstThreshold] = useState(threshold);
  const { base, noteTry } = useFormBaseline(threshold, savedThreshold);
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
    setPressedSave(true);
    if (!faults.continuousNum && !faults.percentage) save.run();
  };
  // "Save" also switches the alarm on, even with the proposed threshold.
  const isSaved = isOn && !Object.keys(changes).length;
  // The proposed threshold is no edit.
  const isEdited = !CompareTwoObj(threshold, firstThreshold);
  const lookOnly = lookOnlyNote(network);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isEdited && !lookOnly && !save.isBusy) });
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={lookOnly ?? <SaveFoot fault={fault} isBusy={save.isBusy} disabled={isSaved} onSave={onSave} />}
    >
      <Text style={type.text}>{t('bandWidthMonitor.warnThresholdConfTxt')}</Text>
      <Card title={t('bandWidthMonitor.warnRule')}>
        <Field label={t('bandWidthMonitor.overThreshold')} error={hasPressedSave ? faults.percentage : undefined}>
          <Input
            value={percentage}
            onChangeText={setPercentage}
            keyboardType="number-pad"
            maxLength={3}
            unit={t('bandWidthMonitor.percentageBandWidth')}
          />
        </Field>
        <Field
          label={t('bandWidthMonitor.bandWidthContinuous')}
          error={hasPressedSave ? faults.continuousNum : undefined}
        >
          <Input
            value={continuousNum}
            onChangeText={setContinuousNum}
            keyboardType="number-pad"
            maxLength={4}
            unit={t('bandWidthMonitor.minutes')}
          />
        </Field>
      </Card>
      {lines.length ? (
        <Rows title={t('bandWidthMonitor.outBandWidth')} note={t('bandWidthMonitor.bandWidthHint')}>
          {lines.map((line) => {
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
