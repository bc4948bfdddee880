import { useRef, useState } from 'react';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { LongList } from '#/components/screen/LongList';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space } from '#/components/theme';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n, withUnit } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useCountdown } from '#/core/useCountdown';
import { useRead } from '#/core/useRead';
import { channelText, namedChannel, partOf } from './channelLists';
import { offeredTo, readOffer } from './channelOffer';
import type { RatioApEntry } from './ratio';
import { type ChosenChannels, fields, saveChannels, withChannel } from './saveChannels';

const CHANNEL_CHANGE_SECONDS = 30;

const bands = ['optimizeNet.radioFrequency1', 'optimizeNet.radioFrequency2'] as const;

/** Sets the channel of each radio by hand. */
export default function ManualChannelOptimize({ route }: ScreenProps<'ManualChannelOptimize'>) {
  const { network, fromNimbo, list, cb } = route.params;
  const [chosen, choose] = useState<ChosenChannels>({});
  const hasTried = useRef(false);
  const channelOf = ({ serialNumber, channel }: RatioApEntry, band: 0 | 1) =>
    chosen[serialNumber]?.[fields[band]] ?? partOf(channel, band);
  /** Like `channelOf`, with the number of an automatic channel. */
  const shownOf = ({ serialNumber, channel2gNum, channel5gNum }: RatioApEntry, band: 0 | 1) =>
    chosen[serialNumber]?.[fields[band]] ?? (band ? channel5gNum : channel2gNum);
  const [picking, setPicking] = useState<{ entry: RatioApEntry; band: 0 | 1 }>();
  const query = useRead(['channels', network.lnid], () => readOffer(network));
  const { left, start } = useCountdown(CHANNEL_CHANGE_SECONDS, () => {
    cb();
    back(route);
  });
  const save = useWrite(
    async () => {
      const { optimization } = userLogData;
      hasTried.current = true;
      userLogConfig(optimization, optimization.manualOptimizeFinish, network.nimboGroupId, network.lnid);
      try {
        await saveChannels(network, chosen);
      } catch (error) {
        if (error instanceof Unanswered) throw error;
        throw new Error(sentences(I18n.t('optimizeNet.manualTuningFailed'), (error as Error).message));
      }
    },
    [],
    start,
    { name: `channels by hand ${network.lnid}` },
  );
  const hasChosen = Object.keys(chosen).length > 0;
  const onBack = useWayBack(route, hasChosen && !left, () => {
    if (!left) back(route);
  });
  useHeader({ title: I18n.t('optimizeNet.manualOptimize'), subtitle: network.networkName, noBack: left > 0, onBack });

  const confirm = () => {
    trackEvent(eventRecords.evManualChannel, undefined, { network, fromNimbo });
    ask({
      title: I18n.t('common.notice'),
      message: I18n.t('optimizeNet.adjustChannelTip'),
      buttons: [
        { text: I18n.t('optimizeNet.await'), style: 'cancel' },
        { text: I18n.t('common.startOpt'), onPress: () => save.run() },
      ],
      cancelable: false,
    });
  };

  if (left > 0) {
    return (
      <Screen>
        <RunProgress
          percent={(100 * (CHANNEL_CHANGE_SECONDS - left)) / CHANNEL_CHANGE_SECONDS}
          figure={withUnit(left, I18n.t('common.second'))}
          title={I18n.t('optimizeNet.manualTuning')}
          goesOn={false}
        >
          <Row icon="wifi" title={I18n.t('optimizeNet.briefLoss')} note={I18n.t('optimizeNet.briefLossNote')} />
        </RunProgress>
      </Screen>
    );
  }

  const offered = ({ deviceType }: RatioApEntry, band: 0 | 1) =>
    query.data ? offeredTo(query.data, deviceType)[band ? 'high' : 'low'] : [];
  return (
    <Screen
      scroll={false}
      isLocked={save.isBusy}
      foot={
        <Button type="primary" loading={save.isBusy} disabled={!hasChosen} onPress={confirm}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      {query.data ? (
        <LongList
          data={list}
          extraData={chosen}
          keyExtractor={({ serialNumber }) => serialNumber}
          contentContainerStyle={{ padding: space.l }}
          renderItem={({ item: entry }) => (
            <Rows style={{ marginBottom: space.m }}>
              <DeviceRow device={entry} notes={[entry.serialNumber]} />
              {([0, 1] as const).map((band) => {
                const channel = channelOf(entry, band);
                if (!channel || (band && !query.data?.indoor.high.length)) return null;
                return (
                  <Row
                    key={band}
                    title={I18n.t(bands[band])}
                    value={namedChannel(shownOf(entry, band))}
                    onPress={() => setPicking({ entry, band })}
                  />
                );
              })}
            </Rows>
          )}
        />
      ) : (
        <Reading query={query} failure={I18n.t('netInfo.getRadioListFailed')}>
          {() => null}
        </Reading>
      )}
      <ListPickerModal
        isOpen={!!picking}
        modalTitle={picking && I18n.t(bands[picking.band])}
        initItem={picking && channelText(channelOf(picking.entry, picking.band))}
        dataList={picking ? offered(picking.entry, picking.band).map(channelText) : []}
        onCloseModal={(confirmed, choice) => {
          const channel = picking && choice && offered(picking.entry, picking.band)[choice.scrollIndex];
          if (confirmed && channel) {
            const { entry, band } = picking;
            // After a save without an answer, the device's channel is unknown.
            const isSame = !hasTried.current && channel === partOf(entry.channel, band);
            choose((current) => withChannel(current, entry.serialNumber, fields[band], isSame ? undefined : channel));
          }
          setPicking(undefined);
        }}
      />
    </Screen>
  );
}
