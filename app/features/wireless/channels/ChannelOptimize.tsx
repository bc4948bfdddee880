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
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n, withUnit } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import { queryClient, useRead } from '#/core/useRead';
import { isKumaAp } from '#/model/catalog/deviceKinds';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getRatioInfo } from './analyser';
import { BandsList, BandsRow } from './BandsRow';
import { channelNumber, hasHomeRouter, radiosKey } from './channelLists';
import { beginScan, forgetScan, SCAN_SECONDS, scanOf, secondsLeft } from './channelScan';
import { isLeftToCloud } from './openChannels';
import { buildOptimizeResult, type RatioApEntry, summaryOf } from './ratio';

// Measuring takes long, so coming back to the page doesn't repeat it.
queryClient.setQueryDefaults(['radios'], { staleTime: ({ state }) => (state.status === 'error' ? 0 : Infinity) });

const measure = async (network: NetworkRecord) => {
  const { list, ...info } = await getRatioInfo(network, true);
  const isOptimisedHere = ({ product, software }: RatioApEntry) =>
    !isLeftToCloud(network) || !isKumaAp(product, software);
  return { ...info, ...(list && summaryOf(list.filter(isOptimisedHere))), readAt: Date.now() };
};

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

/** `show2GTip` and `show5GTip`: the cloud says that this radio's channel was set by hand. */
type AnalysedPoint = RatioApEntry & { show2GTip?: boolean; show5GTip?: boolean };

/**
 * Shows an access point with the channel and the interference of its 2.4 GHz and 5 GHz radios. A badge marks a channel
 * that was set by hand.
 */
const renderRow = (entry: AnalysedPoint) => (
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

/**
 * Measures the interference on the access points' channels and lists it. If it is serious, the user can have all access
 * points choose better channels; then the page waits and opens a comparison.
 */
export default function ChannelOptimize({ route }: ScreenProps<'ChannelOptimize'>) {
  const { network, fromNimbo } = route.params;
  const [openedAt] = useState(Date.now);
  const key = radiosKey(network, `${openedAt}`);
  const query = useRead(key, () => measure(network));
  const { data, isFetching, refetch } = query;
  const list = data?.list;
  const [isOptimised, setOptimised] = useState(false);

  /**
   * Measures the channels again and opens a page that compares them with those `before`. If that fails, it opens a page
   * where the user can try again.
   */
  const comparison = useWrite(
    async (before: RatioApEntry[]) => {
      const { data: latestData, isSuccess } = await refetch();
      // After a failure, `latestData` is still the reading before.
      return { before, after: isSuccess ? latestData?.list : undefined };
    },
    [],
    ({ before, after }) => {
      if (!after?.length) {
        return navigate('ChannelOptimizeError', { network, beforeOptimizeList: before, cb: compareAgain });
      }
      forgetScan(network);
      const { optimizeList, ...counts } = buildOptimizeResult(before, after);
      trackEvent(eventRecords.evRadioOptimizeResult, counts, { network, fromNimbo });
      navigate('ChannelOptimizeResult', { network, optimizeList, ...counts });
    },
  );
  function compareAgain(before: RatioApEntry[]): void {
    comparison.run(before);
  }
  const showResult = () => {
    setOptimised(true);
    compareAgain(scanOf(network)?.before ?? []);
  };
  const [secondsOfEarlierRun] = useState(() => secondsLeft(network));
  const { secondsLeft: remainingSeconds, start } = useCountdown(secondsOfEarlierRun || SCAN_SECONDS, showResult);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a run that began before the screen was opened
  useEffect(() => {
    if (secondsOfEarlierRun) start();
    else if (scanOf(network)) showResult();
  }, []);
  const scan = useWrite(() => beginScan(network, list ?? []), [], start, { name: `channels ${network.lnid}` });

  const optimise = () => {
    const { autoChannelCount = 0, newVersionCount = 0 } = data ?? {};
    trackEvent(eventRecords.evFastAutoChannel, { autoChannelCount, newVersionCount }, { network, fromNimbo });
    if (!autoChannelCount) return tell('common.notice', I18n.t('optimizeNet.automaticChannelTuning'));
    const canOptimise = newVersionCount > 0 || hasHomeRouter(network);
    if (!canOptimise) return tell('common.notice', I18n.t('optimizeNet.automaticChannelTuning1'));
    setLastestNpsSurvey(NpsSurvey.netOptimize);
    scan.run();
  };

  const isReadOnly = mayWrite(network) === false;
  const isBusy = isFetching || scan.isBusy || remainingSeconds > 0;
  useHeader({
    title: I18n.t('optimizeNet.channelOptimize'),
    subtitle: network.networkName,
    right: {
      label: I18n.t('optimizeNet.manualOptimize'),
      disabled: isBusy || isReadOnly,
      onPress: () =>
        list?.length
          ? navigate('ManualChannelOptimize', { network, fromNimbo, list, cb: refetch })
          : tell('common.notice', I18n.t('optimizeNet.canNotTuneWithoutEquipment')),
    },
  });

  if (remainingSeconds > 0 || scan.isBusy) {
    return (
      <Screen>
        <RunProgress
          percent={remainingSeconds ? (100 * (SCAN_SECONDS - remainingSeconds)) / SCAN_SECONDS : undefined}
          figure={remainingSeconds ? withUnit(remainingSeconds, I18n.t('common.second')) : undefined}
          title={I18n.t('optimizeNet.automaticTuning')}
        >
          <Row icon="wifi" title={I18n.t('optimizeNet.briefLoss')} note={I18n.t('optimizeNet.briefLossNote')} />
        </RunProgress>
        {scanOf(network)?.isSure === false ? <Notice text={I18n.t('common.notSeenYet')} /> : null}
      </Screen>
    );
  }
  if (isFetching) {
    return (
      <Screen>
        <RunProgress title={I18n.t('optimizeNet.tip4')} needsPhone />
      </Screen>
    );
  }
  if (query.error || !data || !list) {
    return (
      <Screen onRefresh={refetch}>
        <Failure title={I18n.t('optimizeNet.notRead')} error={query.error ?? data} onRetry={() => refetch()} />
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
  const summaryKeys = isOptimised
    ? { disturbed: 'optimizeNet.tip1', undisturbed: 'optimizeNet.tip2' }
    : { disturbed: 'optimizeNet.channelDisturbance', undisturbed: 'optimizeNet.noInterference' };
  const summary = I18n.t(isDisturbed ? summaryKeys.disturbed : summaryKeys.undisturbed);
  return (
    <Screen
      scroll={false}
      foot={
        isDisturbed && !isOptimised && !isReadOnly ? (
          <View style={styles.foot}>
            <Text style={type.note}>{I18n.t('optimizeNet.briefLoss')}</Text>
            <Button type="primary" onPress={optimise}>
              {I18n.t('optimizeNet.automaticChannelTuning2')}
            </Button>
          </View>
        ) : undefined
      }
    >
      <BandsList
        data={list as AnalysedPoint[]}
        onRefresh={refetch}
        above={
          <>
            {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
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
  foot: { gap: space.m },
  disturbed: { color: Colors.warning5, fontWeight: '600' },
});
