import { useState } from 'react';
import { TimeField } from '#/components/form/TimeField';
import { WeekdayPicker } from '#/components/form/WeekdayPicker';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Toast } from '#/components/overlay/Toast';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { isSamePlan, type RestartPlan } from './restartPlan';
import { readTimedRestart, saveTimedRestart, type TimedRestart } from './timedRestart';

type Props = ScreenProps<'NetTimedReboot'>;

/** When the network's devices restart by themselves. */
export default function NetTimedReboot({ route }: Props) {
  const { network, fromNimbo } = route.params;
  useHeader({ title: I18n.t('netInfo.timedReboot'), subtitle: network.networkName });
  const read = useRead(['timedRestart', network.lnid, route.key], () => readTimedRestart({ network, fromNimbo }));
  if (read.data) return <PlanForm route={route} found={read.data} />;
  return (
    <Screen>
      <Reading read={read} failure={I18n.t('netInfo.restartNotRead')}>
        {() => null}
      </Reading>
    </Screen>
  );
}

function PlanForm({ route, found }: { route: Props['route']; found: TimedRestart }) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  const [{ plan: before, isMixed, offline }] = useState(found);
  const [plan, setPlan] = useState(before);
  const change = (fields: Partial<RestartPlan>) => setPlan((now) => ({ ...now, ...fields }));
  const { isOn, time, days } = plan;
  const save = useWrite(
    () => {
      trackEvent(eventRecords.evTimedRebootSaveClick, fromNimbo, { network });
      return saveTimedRestart({ network, fromNimbo }, plan);
    },
    [],
    () => {
      Toast.success(t('common.saveConfigOk'));
      back(route);
    },
    `timed restart ${network.lnid}`,
  );
  const isMissing = isOn && !days.length;
  return (
    <Screen
      foot={
        <Button
          type="primary"
          loading={save.isBusy}
          disabled={isMissing || (!isMixed && isSamePlan(plan, before))}
          onPress={save.run}
        >
          {t('common.save')}
        </Button>
      }
    >
      {isMixed ? <Notice text={t('netInfo.restartMixed')} /> : null}
      {offline.length ? <Notice text={t('netInfo.restartOffline', { names: offline.join(', ') })} /> : null}
      <Rows note={t('netInfo.restartEffect')}>
        <SwitchRow title={t('netInfo.restartRegularly')} value={isOn} onChange={(now) => change({ isOn: now })} />
        {isOn ? (
          <TimeField label={t('netInfo.restartAt')} value={time} onChange={(now) => change({ time: now })} />
        ) : null}
      </Rows>
      {isOn ? (
        <Card>
          <Field label={t('netInfo.restartDays')} error={isMissing ? t('netInfo.restartNoDay') : undefined}>
            <WeekdayPicker value={days} onChange={(now) => change({ days: now })} />
          </Field>
        </Card>
      ) : null}
    </Screen>
  );
}
