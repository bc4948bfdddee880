import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { useWayBack } from '#/components/screen/useWayBack';
import { type Weekday, weekdayNameMap } from '#/core/helpers/weekday';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isLookOnly } from '../../shared/LookOnly';
import { kinds } from './kinds';
import { isPeriod, PeriodForm } from './PeriodForm';
import { type HealthTimeRule, type Period, replaceTime, week } from './schedule';

/** Returns the only period of a rule, and its day. */
const onlyPeriodOf = ({ time }: HealthTimeRule): { day: Weekday; period: Period } => {
  const day = week.find((weekday) => time[weekday]?.length) ?? 'mon';
  return { day, period: time[day]?.[0] ?? ['00:00', '23:59'] };
};

/**
 * Lets the user change or delete one period of a day in a weekly schedule of the Wi-Fi. The change doesn't apply yet:
 * the page of the schedule opens, where the user saves it.
 */
export default function HealtModeCreateEdit({ route }: ScreenProps<'HealtModeCreateEdit'>) {
  const t = I18n.t;
  const { network, setType, ruleInfo, oldTimeData, index } = route.params;
  const { day, period: before } = onlyPeriodOf(ruleInfo);
  const [period, setPeriod] = useState<Period>(before);
  const [isChecked, setChecked] = useState(false);
  useHeader({
    title: t('healtMode.editTitle'),
    subtitle: t(kinds[setType].title),
    onBack: useWayBack(route, `${period}` !== `${before}` && !isLookOnly(network)),
  });
  /** Returns to the schedule with the new period, or without any. */
  const leave = (newPeriod?: Period) => {
    back(route);
    navigate('HealthTimeContainer', { network, setType, ruleInfo: replaceTime(oldTimeData, day, index, newPeriod) });
  };
  const save = () => {
    setChecked(true);
    if (isPeriod(period)) leave(period);
  };
  return (
    <PeriodForm
      zone={network.timezone}
      period={period}
      onChange={setPeriod}
      isChecked={isChecked}
      foot={[
        <Button key="delete" type="danger" onPress={() => leave()}>
          {t('common.delete')}
        </Button>,
        <Button key="save" type="primary" onPress={save}>
          {t('common.save')}
        </Button>,
      ]}
    >
      <Rows>
        <Row title={t('accessControl.repeat')} value={weekdayNameMap[day]} />
      </Rows>
    </PeriodForm>
  );
}
