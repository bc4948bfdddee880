import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { NpsSurvey, setLastestNpsSurvey } from '#/components/feedback/npsSurvey';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useCountdown } from '#/core/useCountdown';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { fastAutoScan, getRatioInfo } from './analyser';
import { BandsList, BandsRow } from './BandsRow';
import { channelNumber, hasHomeRouter } from './channelLists';
import { buildOptimizeResult, type RatioApEntry } from './ratio';

/** The access points look for the best channels as long as this, in seconds. */
const SCAN = 30;

/**
 * The runs whose result nobody has seen yet, by network, and how the access points stood before: a screen that is opened
 * again follows them, or shows what came of them.
 */
const scans = new Map<string, { ends: number; before: RatioApEntry[] }>();

const secondsLeft = (lnid: string) => Math.max(0, Math.ceil(((scans.get(lnid)?.ends ?? 0) - Date.now()) / 1000));

type CellProps = { channel: string; text: string; factor: number; isFixed?: boolean; fixedText: string };

const ChannelCell = ({ channel, text, factor, isFixed, fixedText }: CellProps) =>
  channel ? (
    <>
      <Text style={type.label}>{channelNumber(channel)}</Text>
      {isFixed ? <StatusBadge text={fixedText} /> : null}
      <Text style={[type.note, factor === 1 && styles.disturbed]}>{text}</Text>
    </>
  ) : (
    <Text style={type.note}>–</Text>
  );

type Analysed = RatioApEntry & { show2GTip?: boolean; show5GTip?: boolean };

const renderRow = (entry: Analysed) => (
  <BandsRow
    device={entry}
    low={
      <ChannelCell
        channel={entry.channel2gNum}
        text={entry.channel2gText}
        factor={entry.channel2gFactor}
        isFixed={entry.show2GTip}
        fixedText={I18n.t('optimizeNet.nonAuto')}
      />
    }
    high={
      <ChannelCell
        channel={entry.channel5gNum}
        text={entry.channel5gText}
        factor={entry.channel5gFactor}
        isFixed={entry.show5GTip}
        fixedText={I18n.t('optimizeNet.notAuto')}
      />
    }
  />
);

/** The channels of a network's access points and what disturbs them, with the way to better ones. */
export default function ChannelOptimize({ route }: ScreenProps<'ChannelOptimize'>) {
  const { network, fromNimbo } = route.params;
  const read = useRead(['radios', network.lnid], async () => ({
    ...(await getRatioInfo(network, true)),
    readAt: Date.now(),
  }));
  const { data, isFetching, refetch } = read;
  const list = data?.list;
  const [isOptimised, setOptimised] = useState(false);

  /** Reads again and says what has changed since. */
  const result = useWrite(
    async (before: RatioApEntry[]) => {
      const { data: latest, isSuccess } = await refetch();
      // After a failure the reading before it is still there.
      return { before, after: isSuccess ? latest?.list : undefined };
    },
    [],
    ({ before, after }) => {
      if (!after?.length) {
        return navigate('ChannelOptimizeError', { network, beforeOptimizeList: before, cb: compareAgain });
      }
      scans.delete(network.lnid);
      const { optimizeList, ...counts } = buildOptimizeResult(before, after);
      trackEvent(eventRecords.evRadioOptimizeResult, counts, { network, fromNimbo });
      navigate('ChannelOptimizeResult', { network, optimizeList, ...counts });
    },
  );
  function compareAgain(before: RatioApEntry[]): void {
    result.run(before);
  }
  const showResult = () => {
    setOptimised(true);
    compareAgain(scans.get(network.lnid)?.before ?? []);
  };
  const [underWay] = useState(() => secondsLeft(network.lnid));
  const { left, start } = useCountdown(underWay || SCAN, showResult);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a run that began before the screen was opened
  useEffect(() => {
    if (underWay) start();
    else if (scans.has(network.lnid)) showResult();
  }, []);
  const scan = useWrite(
    async () => {
      const outcome = await fastAutoScan(network);
      if (outcome.success) scans.set(network.lnid, { ends: Date.now() + SCAN * 1000, before: list ?? [] });
      const msg = sentences(I18n.t('optimizeNet.automaticChannelTuningFailed'), outcome.msg);
      return outcome.success ? outcome : { ...outcome, msg };
    },
    [],
    start,
    `channels ${network.lnid}`,
  );

  const optimise = () => {
    const { autoChannelCount = 0, newVersionCount = 0 } = data ?? {};
    trackEvent(eventRecords.evFastAutoChannel, { autoChannelCount, newVersionCount }, { network, fromNimbo });
    if (!autoChannelCount) return tell('common.notice', I18n.t('optimizeNet.automaticChannelTuning'));
    if (!newVersionCount && !hasHomeRouter(network))
      return tell('common.notice', I18n.t('optimizeNet.automaticChannelTuning1'));
    setLastestNpsSurvey(NpsSurvey.netOptimize);
    scan.run();
  };

  const isBusy = isFetching || scan.isBusy || left > 0;
  useHeader({
    title: I18n.t('optimizeNet.channelOptimize'),
    subtitle: network.networkName,
    right: {
      label: I18n.t('optimizeNet.manualOptimize'),
      disabled: isBusy,
      onPress: () =>
        list?.length
          ? navigate('ManualChannelOptimize', { network, fromNimbo, list, cb: refetch })
          : tell('common.notice', I18n.t('optimizeNet.canNotTuneWithoutEquipment')),
    },
  });

  if (left > 0 || scan.isBusy) {
    return (
      <Screen>
        <RunProgress
          percent={left ? (100 * (SCAN - left)) / SCAN : undefined}
          figure={left ? `${left} s` : undefined}
          title={I18n.t('optimizeNet.automaticTuning')}
        >
          <Row icon="wifi" title={I18n.t('optimizeNet.briefLoss')} note={I18n.t('optimizeNet.briefLossNote')} />
        </RunProgress>
      </Screen>
    );
  }
  if (isFetching) {
    return (
      <Screen>
        <RunProgress title={I18n.t('optimizeNet.tip4')} goesOn={false} />
      </Screen>
    );
  }
  if (read.error || !data || !list) {
    return (
      <Screen onRefresh={refetch}>
        <Failure title={I18n.t('optimizeNet.notRead')} error={read.error ?? data} onRetry={() => refetch()} />
      </Screen>
    );
  }
  if (!list.length) {
    return (
      <Screen onRefresh={refetch}>
        <Empty icon="wifi" title={I18n.t('optimizeNet.noPoints')} text={I18n.t('optimizeNet.noPointsNote')} />
      </Screen>
    );
  }
  const isDisturbed = !!data.disturbDeviceCount;
  const summary = isOptimised
    ? I18n.t(isDisturbed ? 'optimizeNet.tip1' : 'optimizeNet.tip2')
    : I18n.t(isDisturbed ? 'optimizeNet.channelDisturbance' : 'optimizeNet.noInterference');
  return (
    <Screen
      scroll={false}
      foot={
        isDisturbed && !isOptimised ? (
          <Button type="primary" onPress={optimise}>
            {I18n.t('optimizeNet.automaticChannelTuning2')}
          </Button>
        ) : undefined
      }
    >
      <BandsList
        data={list as Analysed[]}
        onRefresh={refetch}
        above={
          <>
            <Notice tone={isDisturbed ? 'warning' : 'success'} text={summary} />
            <Text style={type.text}>{I18n.t('optimizeNet.tip3')}</Text>
            <View>
              <Text role="heading" style={type.header}>
                {I18n.t('optimizeNet.deviceChannelState')}
              </Text>
              <Text style={type.note}>{formatDateTime(data.readAt, I18n.t('optimizeNet.formatData'))}</Text>
            </View>
          </>
        }
        renderRow={renderRow}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  disturbed: { color: Colors.warning5, fontWeight: '600' },
});
