import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Phrase } from '#/components/screen/Phrase';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { space, tones, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { useWhenInFront } from '#/core/inFront';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { queryClient } from '#/core/useRead';
import { useRun } from '#/core/useRun';
import { beginZar, followZar, type ZarState } from './followZar';
import { zarKey } from './zarKey';
import { isTuning, type LastRun, type Schedule, type StatusData } from './zarStatus';

const POLL_INTERVAL_MS = 1000;

const weekNames = () => [1, 2, 3, 4, 5, 6, 7].map((day) => I18n.t(`ZarMainPage.week${day}`));

/** Shows how far the optimisation of the Wi-Fi is. First it scans the surroundings, then it computes the settings. */
const Progress = ({ state }: { state: ZarState }) => {
  const isScan = state.status === 'SCAN';
  return (
    <RunProgress
      percent={Number(isScan ? state.scanDegree : state.calcuDegree) || 0}
      title={I18n.t(isScan ? 'ZarMainPage.scanEnvioIng' : 'ZarMainPage.optConfig')}
      note={
        <Text>
          {`${I18n.t('ZarMainPage.step', { step: isScan ? 1 : 2 })} · `}
          <Phrase
            text="common.labelled"
            params={{
              label: I18n.t('ZarMainPage.estCostTime'),
              value: withUnit(`${isScan ? state.scanEstimateTime : state.algEstimateTime}`, I18n.t('common.minute')),
            }}
            marks={{ value: styles.warned }}
          />
        </Text>
      }
    >
      <Row icon="wifi" title={I18n.t('optimizeNet.briefLoss')} note={I18n.t('optimizeNet.briefLossNote')} />
    </RunProgress>
  );
};

const Phase = ({ title, note }: { title: string; note: string }) => (
  <View style={styles.phase}>
    <Text style={[type.label, styles.centred]}>{title}</Text>
    <Text style={[type.note, styles.centred]}>{note}</Text>
  </View>
);

/**
 * Lets the user have the settings of all access points optimised, at once or once a week, and shows the last result.
 * During an optimisation, it shows the progress instead.
 */
export default function ZarMainPage({ route }: ScreenProps<'ZarMainPage'>) {
  const { network, fromNimbo = true } = route.params;
  const target = { network, fromNimbo };
  useHeader({ title: I18n.t('ZarMainPage.title'), subtitle: network.networkName });

  const showResult = ({ status, lastOptApNum, lastOptPercent }: Partial<StatusData & LastRun>) => {
    if (status !== 'FINISH') return;
    navigate('ZarSuccessPage', { ...target, opResult: { opApNum: lastOptApNum, opPercent: lastOptPercent } });
  };
  const keys = zarKey(network, fromNimbo);
  // What an earlier visit has read may be outdated.
  const [{ key, follow }] = useState(() => ({ key: [...keys, Date.now()], follow: followZar(network, fromNimbo) }));
  const { data, error, refetch } = useRun(key, follow, POLL_INTERVAL_MS, showResult);
  const start = useWrite(() => beginZar(network, fromNimbo), keys, showResult, { name: `zar ${network.lnid}` });

  useWhenInFront(!data && !!error, () => {
    toast.showCenterTips(reasonOf(error));
    back(route);
  });

  if (!data) {
    return (
      <Screen>
        <Skeleton />
      </Screen>
    );
  }
  if (isTuning(data.status)) {
    const leave = () => {
      trackEvent(eventRecords.evClickZarHoldon, undefined, target);
      back(route);
    };
    return (
      <Screen onRefresh={refetch} foot={<Button onPress={leave}>{I18n.t('ZarMainPage.holdOn')}</Button>}>
        <Progress state={data} />
      </Screen>
    );
  }

  const submit = () => {
    trackEvent(eventRecords.evClickZarStartOpt, undefined, target);
    start.run();
  };
  const { hasOpenTimeZar, weekZar, timeZar, lastOptTime, lastOptPercent, lastOptApNum } = data;
  const isWorse = lastOptPercent.startsWith('-');
  const onChange = ({ enable, week, time }: Schedule) => {
    const schedule = { hasOpenTimeZar: enable, weekZar: week, timeZar: time };
    follow.keep(schedule);
    queryClient.setQueryData<ZarState>(key, (state) => state && { ...state, ...schedule });
  };
  const openSchedule = () =>
    navigate('ZarTimeOptimizePage', {
      ...target,
      WEEK_NAME: weekNames(),
      initParams: { enable: hasOpenTimeZar, week: weekZar, time: timeZar },
      onChange,
    });
  return (
    <Screen
      onRefresh={refetch}
      foot={
        <Button type="primary" loading={start.isBusy} onPress={submit}>
          {I18n.t('ZarMainPage.submit')}
        </Button>
      }
    >
      {lastOptTime ? (
        <Rows note={clockNote('project', network.timezone)}>
          <Row
            icon="lishi"
            title={labelled(I18n.t('ZarMainPage.lastTime'), lastOptTime)}
            note={
              <Text style={type.note}>
                <Phrase
                  text={isWorse ? 'ZarMainPage.optDown' : 'ZarMainPage.optUp'}
                  params={{ share: withUnit(lastOptPercent.replace('-', ''), '%') }}
                  marks={{ share: isWorse ? styles.warned : styles.better }}
                />
                {' · '}
                {I18n.t('zarMgr.points', { count: lastOptApNum })}
              </Text>
            }
            onPress={() => navigate('ZarLastDetailPage', target)}
          />
        </Rows>
      ) : null}
      <Card>
        <View style={styles.intro}>
          <IconTile name="zar" size={88} round />
          <Text role="heading" style={[type.header, styles.centred]}>
            {I18n.t('ZarMainPage.sugTip1')}
          </Text>
        </View>
      </Card>
      <Card title={I18n.t('ZarMainPage.estCostTime')}>
        <View style={styles.phases}>
          <Phase title={I18n.t('ZarMainPage.scanEnvio')} note={I18n.t('ZarMainPage.scanTime')} />
          <Iconfont name="youbian" size={20} color={Colors.text3} />
          <Phase title={I18n.t('ZarMainPage.optConfig')} note={I18n.t('ZarMainPage.lookForScan')} />
        </View>
      </Card>
      <Rows>
        <Row
          icon="timer-refresh"
          title={I18n.t('ZarMainPage.timeOpt')}
          value={hasOpenTimeZar ? `${weekNames()[weekZar - 1] ?? ''} ${timeZar}` : I18n.t('pageSceneConfig.notOpened')}
          onPress={openSchedule}
        />
      </Rows>
    </Screen>
  );
}

const styles = StyleSheet.create({
  intro: { alignItems: 'center', gap: space.l, paddingVertical: space.s },
  centred: { textAlign: 'center' },
  warned: { color: tones.warning.text, fontWeight: '600' },
  better: { color: tones.success.text, fontWeight: '600' },
  phases: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  phase: { flex: 1, gap: 2 },
});
