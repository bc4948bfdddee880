/*
 * Polls the controller's latest scan operation and derives the whole page from it: progress while
 * it runs, an empty screen in an unknown state, otherwise a form. The form has one button, whose
 * order (scan now, schedule or cancel) follows from the schedule at the controller and the user's
 * switch. The user's choices are held locally, apart from what was read, and are dropped after a
 * successful write. Times are held as instants and become wall-clock dates just for the date
 * picker.
 */
import dayjs from 'dayjs';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { formatTimezoneTime, getSpecificTZDateTime, getUserExpectTimeModify } from '#/core/helpers/timezone';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRun } from '#/core/useRun';
import { mayWrite } from '#/model/share/isShared';
import { DatePicker } from '#/platform/datePicker';
import {
  controllerScanKey,
  isScanning,
  orderControllerScan,
  readControllerScan,
  type ScanOrder,
  scheduledTimeOf,
} from './controllerScan';
import type { RrmOperation } from './ratioConfig';
import { nextNight, wallClock, zoneText } from './wallClock';

/**
 * How often the page reads the operation again while the read reports isRunning.
 */
const POLL_INTERVAL_MS = 5000;
const DONE = 2;
const FAILED = 3;

/**
 * Returns what the page shows: a scan that runs, the form for the next one, or nothing in a state that it doesn't know.
 */
const viewOf = (operation: RrmOperation) => {
  // The order counts: isScanning decides first, whatever the state is. After that, a missing state
  // (no scan yet) and the two ended states lead to the form. For example, 2 gives 'schedule',
  // while a 7 that isScanning turns down gives 'nothing'.
  const { state } = operation;
  if (isScanning(operation)) return 'running';
  const hasEnded = state === DONE || state === FAILED;
  return state === undefined || state === null || hasEnded ? 'schedule' : 'nothing';
};

/**
 * Lets the user have the access points behind a controller scan and choose better channels: now, or at a time in the
 * network's zone. While they scan, it shows only that.
 */
export default function OptimizeNetACEn({ route }: ScreenProps<'OptimizeNetACEn'>) {
  const { network, rrmDetail = {} } = route.params;
  const { lnid, timezone } = network;
  useHeader({
    title: I18n.t('OptimizeIntl.title'),
    subtitle: network.networkName,
    right: { label: I18n.t('OptimizeIntl.logTitle'), onPress: () => navigate('OptimizeLogACEn', { network }) },
  });
  // The read adds the time of opening to this key, while the write below gets it without that
  // time.
  const key = controllerScanKey({ lnid }, 'controller');
  // What an earlier visit has read may be outdated.
  const [openedAt] = useState(Date.now);
  const query = useRun(
    [...key, openedAt],
    async () => {
      const latestOperation = await readControllerScan(network);
      // In an unknown state, too, the page reads again until there is something to show.
      return { operation: latestOperation, isRunning: viewOf(latestOperation) !== 'schedule' };
    },
    POLL_INTERVAL_MS,
  );
  // Until the first read answers, the page goes by the operation that the previous page handed
  // over, or by an empty one. The button stays disabled for that time, so no order is based on it.
  const operation = query.data?.operation ?? rrmDetail;
  const { state, updateTime } = operation;
  const scheduleTime = scheduledTimeOf(operation);
  const hasSchedule = !!scheduleTime;
  /** The user's switch, and the schedule he saw. If that has changed since, the switch shows the new one. */
  const [choice, setChoice] = useState<{ isOn: boolean; seenTime?: number }>();
  // The time picked for a scan that isn't ordered yet, in milliseconds. A schedule that is already
  // set takes precedence over it.
  const [pickedTime, setPickedTime] = useState<number>();
  const [isPicking, setPicking] = useState(false);
  // Example: with no schedule, the user turns the switch on, which stores isOn true and seenTime
  // undefined. As long as scheduleTime is undefined, his choice counts. If a later read brings a
  // schedule, the two differ, the choice is ignored, and the switch follows hasSchedule.
  const isScheduleOn = choice && choice.seenTime === scheduleTime ? choice.isOn : hasSchedule;
  const time = hasSchedule ? scheduleTime : pickedTime;

  /**
   * Has the access points scan for better channels now or at the picked time, or cancels the scan that is set. Throws
   * if no time is picked or it has passed.
   */
  const write = useWrite(
    async (scanOrder: ScanOrder) => {
      if (scanOrder === 'schedule' && !pickedTime) throw new Error(I18n.t('OptimizeIntl.noTime'));
      // Tested when the button is pressed, not when the time is picked, as the page may have stood
      // open past that time.
      if (scanOrder === 'schedule' && pickedTime && pickedTime <= Date.now()) {
        throw new Error(I18n.t('OptimizeIntl.timeIsOver'));
      }
      // The operation that the page shows goes along with the order. A picked time that is left
      // over from a switch turned off again isn't sent with 'scan' or 'cancel'.
      await orderControllerScan(network, scanOrder, operation, scanOrder === 'schedule' ? pickedTime : undefined);
      return scanOrder;
    },
    key,
    (scanOrder) => {
      // With the choice and the picked time gone, the switch again shows what the controller has.
      // If the choice stayed, it would count again as soon as scheduleTime matched its seenTime.
      setChoice(undefined);
      setPickedTime(undefined);
      if (scanOrder !== 'scan') {
        toast.showCenterTips(I18n.t(scanOrder === 'cancel' ? 'OptimizeIntl.scheduleOff' : 'common.setSuccess'));
      }
    },
    { name: `rrm ${lnid}` },
  );

  // Any other result than false, such as undefined, leaves the page open for changes.
  const isReadOnly = mayWrite(network) === false;
  const view = viewOf(operation);
  // The early returns must stay below all hooks of this component, since React needs the same
  // hooks in the same order at each render, and the view changes while the page is open.
  if (view === 'nothing') return <Screen onRefresh={query.refetch} />;
  if (view === 'running') {
    return (
      <Screen foot={<Button onPress={() => back(route)}>{I18n.t('OptimizeIntl.optimizing.button')}</Button>}>
        <RunProgress title={I18n.t('OptimizeIntl.optimizing.tip1')} note={I18n.t('OptimizeIntl.optimizing.tip3')}>
          <Row icon="wifi" title={I18n.t('optimizeNet.briefLoss')} note={I18n.t('optimizeNet.briefLossNote')} />
        </RunProgress>
      </Screen>
    );
  }

  const newOrder = isScheduleOn ? 'schedule' : 'scan';
  // A schedule that is set can't be altered here, just cancelled, and the button for that appears
  // once the switch is off. Without a schedule, switch on gives 'schedule' and switch off gives
  // 'scan'.
  const order = hasSchedule ? 'cancel' : newOrder;
  // Until the user picks a time, its row shows the present one.
  const currentTimeText = timezone ? `${getSpecificTZDateTime(timezone)}` : dayjs().format();
  const timeText = time ? formatTimezoneTime(time, timezone ?? '', 'String') : currentTimeText;
  // The parameter is the key of a text and hides the query key of the same name.
  const lastRunText = (key: string) => labelled(I18n.t(key), formatTimezoneTime(updateTime, timezone ?? '', 'String'));
  return (
    <Screen
      isLocked={write.isBusy}
      onRefresh={query.refetch}
      foot={
        isReadOnly || (hasSchedule && isScheduleOn) ? undefined : (
          <Button type="primary" loading={write.isBusy} disabled={!query.data} onPress={() => write.run(order)}>
            {I18n.t(order === 'scan' ? 'OptimizeIntl.scanBtn' : 'Common.Save')}
          </Button>
        )
      }
    >
      {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
      <Reading query={query} failure={I18n.t('OptimizeIntl.settingUnread')}>
        {() => (
          <>
            {state === FAILED ? <Notice tone="danger" text={lastRunText('OptimizeIntl.lastFailed')} /> : null}
            {state === DONE ? <Notice tone="success" text={lastRunText('OptimizeIntl.lastSuccess')} /> : null}
            <Card>
              <View style={styles.intro}>
                <IconTile name="yijianwangyou" size={72} round />
                <Text style={[type.text, styles.centred]}>{I18n.t('OptimizeIntl.ophint2')}</Text>
              </View>
            </Card>
            <Rows>
              <SwitchRow
                title={I18n.t('OptimizeIntl.scheduleRrm')}
                value={isScheduleOn}
                disabled={isReadOnly}
                onChange={(isOn) => setChoice({ isOn, seenTime: scheduleTime })}
              />
              {isScheduleOn && timezone ? (
                <Row title={I18n.t('OptimizeIntl.networkTimezone')} value={zoneText(timezone)} />
              ) : null}
              {isScheduleOn ? (
                <Row
                  icon="calendar"
                  title={I18n.t('Workshop.start')}
                  value={timeText}
                  onPress={hasSchedule ? undefined : () => setPicking(true)}
                />
              ) : null}
            </Rows>
            <Notice text={['ophint3', 'ophint5', 'ophint6'].map((hint) => I18n.t(`OptimizeIntl.${hint}`)).join('\n')} />
          </>
        )}
      </Reading>
      <DatePicker
        visible={isPicking}
        mode="datetime"
        value={pickedTime ? wallClock(pickedTime, timezone) : nextNight(timezone)}
        minimumDate={wallClock(Date.now(), timezone)}
        title={I18n.t('Workshop.start')}
        confirmText={I18n.t('Common.Confirm')}
        cancelText={I18n.t('Common.Cancel')}
        onCancel={() => setPicking(false)}
        onConfirm={(date) => {
          setPicking(false);
          // The picker works with dates that show the network's wall clock, so its result is
          // turned back into an instant. Without this, the comparison with Date.now() and the time
          // that is sent would be off by the difference between the zones.
          setPickedTime(getUserExpectTimeModify(date.getTime(), timezone));
        }}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  intro: { alignItems: 'center', gap: space.m },
  centred: { textAlign: 'center' },
});
