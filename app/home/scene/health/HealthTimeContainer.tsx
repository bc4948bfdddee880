import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { askBefore } from '#/components/overlay/askBefore';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { ToolTile } from '#/components/screen/ToolTile';
import { useWayBack } from '#/components/screen/useWayBack';
import { space } from '#/components/theme';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { WeekSchedule } from '#/core/helpers/weekday';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { clockAt } from '#/model/clients/aclRules';
import { isLookOnly, LookOnly } from '../../shared/LookOnly';
import { nameDays } from './describeSchedule';
import { HoursCalendar } from './HoursCalendar';
import { HoursList } from './HoursList';
import { healthKey, isSameSchedule, setHealthTimes, useHealthTimes } from './healthTimes';
import { kinds, WIFI_HOURS } from './kinds';
import { isEmpty, isNowWithin, type Period, week } from './schedule';

/**
 * Edits the hours at which the Wi-Fi is on, or its radios are quiet, in a list or a calendar. They apply once the user
 * presses the button. If that would turn the Wi-Fi off at once, he is asked before.
 */
export default function HealthTimeContainer({ route }: ScreenProps<'HealthTimeContainer'>) {
  const t = I18n.t;
  const { network, setType, ruleInfo } = route.params;
  const { time } = ruleInfo;
  const { title, none, clear, empty } = kinds[setType];
  const [isList, setList] = useState(true);
  const isAboutWifi = setType === WIFI_HOURS;
  const { data: currentHours } = useHealthTimes(network, setType);
  /** As the user saw them when the page opened. */
  const hoursBefore = useRef(currentHours);
  const isChanged = !isSameSchedule(currentHours?.time, time);

  // Not back to the page that says there are no hours: another user may have set some.
  const leave = () => navigate('HealthModePage', { network });
  const write = useWrite(
    async (newSchedule?: WeekSchedule) => {
      try {
        await setHealthTimes(network, setType, newSchedule, hoursBefore.current);
      } catch (error) {
        // The user's own hours may have arrived.
        if (error instanceof Unanswered) hoursBefore.current = undefined;
        throw error;
      }
      return newSchedule;
    },
    healthKey(network),
    (newSchedule) => {
      toast.success(t(newSchedule ? 'healtMode.done' : none));
      leave();
    },
  );
  const onBack = useWayBack(route, isChanged, leave);
  useHeader({ title: t(title), subtitle: network.networkName, onBack });

  const isCleared = isEmpty(ruleInfo);
  const save = () => {
    if (isCleared) return write.run();
    const turnsWifiOff = isAboutWifi && !isNowWithin(time, clockAt(network.timezone));
    if (!turnsWifiOff) return write.run(time);
    ask({
      title: t('healtMode.offNowTitle'),
      message: t('healtMode.offNow'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('healtMode.set'), onPress: () => write.run(time) },
      ],
    });
  };
  const askToClear = () =>
    askBefore({ title: t('healtMode.clearTitle'), message: t(clear), act: t('healtMode.clearTitle') }, () =>
      write.run(),
    );
  const edit = (day: (typeof week)[number], period: Period, index: number) =>
    navigate('HealtModeCreateEdit', {
      network,
      setType,
      type: 'edit',
      oldTimeData: ruleInfo,
      index,
      ruleInfo: { type: 'cycle', time: { [day]: [period] } },
    });

  const daysWithoutWifi = isAboutWifi && !isCleared ? week.filter((day) => !time[day]?.length) : [];
  const Hours = isList ? HoursList : HoursCalendar;
  return (
    <Screen
      isLocked={write.isBusy}
      foot={
        <View style={styles.foot}>
          <View style={styles.tools}>
            <ToolTile
              icon={isList ? 'calendar' : 'format-list-checks'}
              label={t(isList ? 'healtMode.calendar' : 'healtMode.list')}
              onPress={() => setList(!isList)}
            />
            <ToolTile
              icon="plus"
              label={t('healtMode.addTime')}
              disabled={write.isBusy || isLookOnly(network)}
              onPress={() => navigate('HealtModeCreate', { network, setType, type: 'add', oldTimeData: ruleInfo })}
            />
            <ToolTile
              icon="delete"
              label={t('healtMode.clearTitle')}
              disabled={write.isBusy || isCleared || isLookOnly(network)}
              onPress={askToClear}
            />
          </View>
          <Button type="primary" disabled={!isChanged || isLookOnly(network)} loading={write.isBusy} onPress={save}>
            {t(isChanged ? 'healtMode.set' : 'healtMode.inUse')}
          </Button>
        </View>
      }
    >
      <LookOnly network={network} />
      {isChanged ? <LateNotice tone="primary" text={t('healtMode.notYet')} /> : null}
      {daysWithoutWifi.length ? <Notice text={t('healtMode.offDays', { days: nameDays(daysWithoutWifi) })} /> : null}
      {isCleared ? (
        <Empty icon="clock" title={t(empty)} />
      ) : (
        <Hours zone={network.timezone} time={time} onPress={edit} />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  foot: { gap: space.m },
  tools: { flexDirection: 'row', justifyContent: 'space-evenly' },
});
