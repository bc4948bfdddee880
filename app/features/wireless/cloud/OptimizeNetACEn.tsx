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
  waitsFor,
} from './controllerScan';
import type { RrmOperation } from './ratioConfig';
import { nextNight, wallClock, zoneText } from './wallClock';

const POLL_INTERVAL_MS = 5000;
const FAILED = 3;

const viewOf = (detail: RrmOperation) => {
  const { state } = detail;
  if (isScanning(detail)) return 'running';
  return state === undefined || state === null || state === 2 || state === FAILED ? 'schedule' : 'nothing';
};

/** Has the access points behind a controller scan and choose better channels: now, or at a time in the network's zone. */
export default function OptimizeNetACEn({ route }: ScreenProps<'OptimizeNetACEn'>) {
  const { network, rrmDetail = {} } = route.params;
  const { lnid, timezone } = network;
  useHeader({
    title: I18n.t('OptimizeIntl.title'),
    subtitle: network.networkName,
    right: { label: I18n.t('OptimizeIntl.logTitle'), onPress: () => navigate('OptimizeLogACEn', { network }) },
  });
  const key = controllerScanKey({ lnid }, 'controller');
  // What an earlier visit has read may be outdated.
  const [opened] = useState(Date.now);
  const query = useRun(
    [...key, opened],
    async () => {
      const detail = await readControllerScan(network);
      return { detail, isRunning: viewOf(detail) !== 'schedule' };
    },
    POLL_INTERVAL_MS,
  );
  const detail = query.data?.detail ?? rrmDetail;
  const { state, updateTime } = detail;
  const scheduleTime = waitsFor(detail);
  const hasSchedule = !!scheduleTime;
  /** The user's switch, and the schedule he saw. If that has changed since, the switch shows the new one. */
  const [choice, choose] = useState<{ isOn: boolean; seen?: number }>();
  const [picked, setPicked] = useState<number>();
  const [isPicking, setPicking] = useState(false);
  const isSchedule = choice && choice.seen === scheduleTime ? choice.isOn : hasSchedule;
  const time = hasSchedule ? scheduleTime : picked;

  const write = useWrite(
    async (act: ScanOrder) => {
      if (act === 'schedule' && !picked) throw new Error(I18n.t('OptimizeIntl.noTime'));
      if (act === 'schedule' && picked && picked <= Date.now()) throw new Error(I18n.t('OptimizeIntl.timeIsOver'));
      await orderControllerScan(network, act, detail, act === 'schedule' ? picked : undefined);
      return act;
    },
    key,
    (act) => {
      choose(undefined);
      setPicked(undefined);
      if (act !== 'scan') {
        toast.showCenterTips(I18n.t(act === 'cancel' ? 'OptimizeIntl.scheduleOff' : 'common.setSuccess'));
      }
    },
    { name: `rrm ${lnid}` },
  );

  const isReadOnly = mayWrite(network) === false;
  const view = viewOf(detail);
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

  const act = hasSchedule ? 'cancel' : isSchedule ? 'schedule' : 'scan';
  const shown = time
    ? formatTimezoneTime(time, timezone ?? '', 'String')
    : timezone
      ? `${getSpecificTZDateTime(timezone)}`
      : dayjs().format();
  return (
    <Screen
      isLocked={write.isBusy}
      onRefresh={query.refetch}
      foot={
        isReadOnly || (hasSchedule && isSchedule) ? undefined : (
          <Button type="primary" loading={write.isBusy} disabled={!query.data} onPress={() => write.run(act)}>
            {I18n.t(act === 'scan' ? 'OptimizeIntl.scanBtn' : 'Common.Save')}
          </Button>
        )
      }
    >
      {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
      <Reading query={query} failure={I18n.t('OptimizeIntl.settingUnread')}>
        {() => (
          <>
            {state === FAILED ? (
              <Notice
                tone="danger"
                text={labelled(
                  I18n.t('OptimizeIntl.lastFailed'),
                  formatTimezoneTime(updateTime, timezone ?? '', 'String'),
                )}
              />
            ) : state === 2 ? (
              <Notice
                tone="success"
                text={labelled(
                  I18n.t('OptimizeIntl.lastSuccess'),
                  formatTimezoneTime(updateTime, timezone ?? '', 'String'),
                )}
              />
            ) : null}
            <Card>
              <View style={styles.intro}>
                <IconTile name="yijianwangyou" size={72} round />
                <Text style={[type.text, styles.centred]}>{I18n.t('OptimizeIntl.ophint2')}</Text>
              </View>
            </Card>
            <Rows>
              <SwitchRow
                title={I18n.t('OptimizeIntl.scheduleRrm')}
                value={isSchedule}
                disabled={isReadOnly}
                onChange={(isOn) => choose({ isOn, seen: scheduleTime })}
              />
              {isSchedule && timezone ? (
                <Row title={I18n.t('OptimizeIntl.networkTimezone')} value={zoneText(timezone)} />
              ) : null}
              {isSchedule ? (
                <Row
                  icon="calendar"
                  title={I18n.t('Workshop.start')}
                  value={shown}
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
        value={picked ? wallClock(picked, timezone) : nextNight(timezone)}
        minimumDate={wallClock(Date.now(), timezone)}
        title={I18n.t('Workshop.start')}
        confirmText={I18n.t('Common.Confirm')}
        cancelText={I18n.t('Common.Cancel')}
        onCancel={() => setPicking(false)}
        onConfirm={(date) => {
          setPicking(false);
          setPicked(getUserExpectTimeModify(date.getTime(), timezone));
        }}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  intro: { alignItems: 'center', gap: space.m },
  centred: { textAlign: 'center' },
});
