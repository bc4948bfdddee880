import { useState } from 'react';
import { TimeField } from '#/components/form/TimeField';
import { WeekdayPicker } from '#/components/form/WeekdayPicker';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { CompareTwoObj } from '#/core/helpers/data';
import type { Weekday } from '#/core/helpers/weekday';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { changeSchedule } from './zarSetTimeConfig';
import type { Schedule } from './zarStatus';

const days: Weekday[] = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'];

/** Lets the user set on which day and at what time the network optimises its Wi-Fi each week, or switch that off. */
export default function ZarTimeOptimizePage({ route }: ScreenProps<'ZarTimeOptimizePage'>) {
  const { network, fromNimbo = true, WEEK_NAME, initParams, onChange } = route.params;
  const [schedule, setSchedule] = useState<Schedule>(initParams);
  const { enable, week, time } = schedule;
  const { base, noteTry } = useFormBaseline(schedule, initParams);
  const change = (fields: Partial<Schedule>) => setSchedule((current) => ({ ...current, ...fields }));
  const save = useWrite(
    async () => {
      trackEvent(eventRecords.evClickZarSaveTime, schedule, { network, fromNimbo });
      noteTry();
      const storedSchedule = await changeSchedule(network, fromNimbo, base, schedule);
      onChange?.(storedSchedule);
    },
    [],
    () => back(route),
  );
  useHeader({
    title: I18n.t('ZarTimeOptimizePage.title'),
    subtitle: network.networkName,
    onBack: useWayBack(route, !CompareTwoObj(schedule, base) && !save.isBusy),
  });
  const day = days[week - 1];
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button type="primary" loading={save.isBusy} onPress={() => save.run()}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      <Rows>
        <SwitchRow
          title={I18n.t('ZarTimeOptimizePage.title')}
          note={I18n.t('ZarTimeOptimizePage.openTip')}
          value={enable}
          onChange={(isOn) => change({ enable: isOn })}
        />
      </Rows>
      {enable ? (
        <>
          <Card>
            <Field label={I18n.t('ZarTimeOptimizePage.day')}>
              <WeekdayPicker
                single
                value={day ? [day] : []}
                onChange={([chosenDay]) => chosenDay && change({ week: days.indexOf(chosenDay) + 1 })}
              />
            </Field>
          </Card>
          <Rows note={I18n.t('ZarTimeOptimizePage.zone', { day: WEEK_NAME[week - 1], time })}>
            <TimeField
              label={I18n.t('ZarTimeOptimizePage.time')}
              value={time}
              onChange={(chosenTime) => change({ time: chosenTime })}
            />
            {network.timezone ? <Row title={I18n.t('OptimizeIntl.networkTimezone')} value={network.timezone} /> : null}
          </Rows>
        </>
      ) : null}
    </Screen>
  );
}
