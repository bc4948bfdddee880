import { useState } from 'react';
import { WeekdayPicker } from '#/components/form/WeekdayPicker';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { useWayBack } from '#/components/screen/useWayBack';
import type { Weekday } from '#/core/helpers/weekday';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { clockAt, clockTime, today } from '#/model/clients/aclRules';
import { kinds } from './kinds';
import { isPeriod, PeriodForm } from './PeriodForm';
import { type HealthTimeRule, mergeTimeData, type Period } from './schedule';

const TWO_HOURS_MS = 7200000;

/** Returns the next two hours, up to midnight at most. */
const nextTwoHours = (now: Date): Period => {
  const [start, end] = [clockTime(now), clockTime(now.getTime() + TWO_HOURS_MS)];
  return [start, start < end ? end : '23:59'];
};

/**
 * Asks for hours and the days on which they hold, and adds them to a weekly schedule: when the Wi-Fi is on, or when its
 * radios are quiet. They don't apply yet: the page of the schedule opens, where the user saves it.
 */
export default function HealtModeCreate({ route }: ScreenProps<'HealtModeCreate'>) {
  const t = I18n.t;
  const { network, setType, oldTimeData } = route.params;
  const [now] = useState(() => clockAt(network.timezone));
  const [days, setDays] = useState<Weekday[]>([today(now)]);
  const [period, setPeriod] = useState(() => nextTwoHours(now));
  const [isChecked, setChecked] = useState(false);
  const form = JSON.stringify([days, period]);
  const [formBefore] = useState(form);
  useHeader({
    title: t('healtMode.newTitle'),
    subtitle: t(kinds[setType].title),
    onBack: useWayBack(route, form !== formBefore),
  });
  const save = () => {
    setChecked(true);
    if (!days.length || !isPeriod(period)) return;
    const rule: HealthTimeRule = { type: 'cycle', time: Object.fromEntries(days.map((day) => [day, [period]])) };
    back(route);
    navigate('HealthTimeContainer', {
      network,
      setType,
      ruleInfo: oldTimeData ? mergeTimeData(oldTimeData, rule) : rule,
    });
  };
  return (
    <PeriodForm
      zone={network.timezone}
      period={period}
      onChange={setPeriod}
      isChecked={isChecked}
      foot={
        <Button type="primary" onPress={save}>
          {t('common.save')}
        </Button>
      }
    >
      <Card>
        <Field
          label={t('accessControl.repeat')}
          error={isChecked && !days.length ? t('accessControl.selectTime') : undefined}
        >
          <WeekdayPicker value={days} onChange={setDays} />
        </Field>
      </Card>
    </PeriodForm>
  );
}
