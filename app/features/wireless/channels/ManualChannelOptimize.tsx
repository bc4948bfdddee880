/*
 * Collects the channels that the user picks for each access point, saves them together and then
 * holds the page for a countdown. `chosenChannels` keeps only the picks, by serial number, and the
 * rows show them in place of what `list` says. Pressing save asks for confirmation, `save` sends
 * the picks, and its success starts the countdown. While that runs, a progress page replaces the
 * list; at its end the caller's callback runs and the page leaves.
 */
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
import { channelsFor, readOffer } from './channelOffer';
import type { RatioApEntry } from './ratio';
import { type ChosenChannels, channelFields, saveChannels, withChannel } from './saveChannels';

/**
 * Both the countdown and the progress bar use this length, so the bar is full just when the page
 * leaves.
 */
const CHANNEL_CHANGE_SECONDS = 30;

/**
 * The index is the band used throughout this component: 0 goes with the `low` channels of an
 * offer, 1 with the `high` ones.
 */
const bandTitles = ['optimizeNet.radioFrequency1', 'optimizeNet.radioFrequency2'] as const;

/**
 * Lists the access points, so that the user can choose the channel of each radio. After saving, it waits until the
 * radios have changed and goes back.
 */
export default function ManualChannelOptimize({ route }: ScreenProps<'ManualChannelOptimize'>) {
  const { network, fromNimbo, list, cb: measureAgain } = route.params;
  const [chosenChannels, setChosenChannels] = useState<ChosenChannels>({});
  /** The user has saved at least once. */
  const hasTried = useRef(false);
  // A pick wins over the channel in the entry. An empty result means that there is no such radio,
  // and the list then leaves out its row.
  const channelOf = ({ serialNumber, channel }: RatioApEntry, band: 0 | 1) =>
    chosenChannels[serialNumber]?.[channelFields[band]] ?? partOf(channel, band);
  /** Like `channelOf`, with the number of an automatic channel. */
  const shownChannelOf = ({ serialNumber, channel2gNum, channel5gNum }: RatioApEntry, band: 0 | 1) =>
    chosenChannels[serialNumber]?.[channelFields[band]] ?? (band ? channel5gNum : channel2gNum);
  /** The radio whose channel the user is choosing. */
  const [openRadio, setOpenRadio] = useState<{ entry: RatioApEntry; band: 0 | 1 }>();
  const query = useRead(['channels', network.lnid], () => readOffer(network));
  // The page leaves from here and not when the save succeeds, because the radios still need time
  // after they have accepted the command.
  const { secondsLeft, start } = useCountdown(CHANNEL_CHANGE_SECONDS, () => {
    measureAgain();
    back(route);
  });
  /** Sends the chosen channels to the access points. Then `start` begins to count down until they have changed. */
  const save = useWrite(
    async () => {
      const { optimization } = userLogData;
      // Set before the request and never reset, since even a save that fails may have reached some
      // devices. From then on the picker no longer relies on the channel in the entry.
      hasTried.current = true;
      userLogConfig(optimization, optimization.manualOptimizeFinish, network.nimboGroupId, network.lnid);
      try {
        await saveChannels(network, chosenChannels);
      } catch (error) {
        // Passed on unchanged, because without an answer nobody knows whether the channels were
        // set. The wording below would claim that the tuning failed.
        if (error instanceof Unanswered) throw error;
        throw new Error(sentences(I18n.t('optimizeNet.manualTuningFailed'), (error as Error).message));
      }
    },
    [],
    start,
    { name: `channels by hand ${network.lnid}` },
  );
  // Counts access points, not channels. This relies on `withChannel` leaving no empty entry behind
  // when the last pick of an access point is undone.
  const hasChosen = Object.keys(chosenChannels).length > 0;
  // While the access points change their channels, the phone's back button does nothing: the page leaves by itself.
  const onBack = useWayBack(route, hasChosen && !secondsLeft, () => {
    if (!secondsLeft) back(route);
  });
  useHeader({
    title: I18n.t('optimizeNet.manualOptimize'),
    subtitle: network.networkName,
    noBack: secondsLeft > 0,
    onBack,
  });

  // The event is tracked as soon as the question is asked, so it also counts users who then decide
  // to wait. Nothing is sent before the start button is pressed.
  const confirm = () => {
    trackEvent(eventRecords.evManualChannel, undefined, { network, fromNimbo });
    ask({
      title: I18n.t('common.notice'),
      message: I18n.t('optimizeNet.adjustChannelTip'),
      buttons: [
        { text: I18n.t('optimizeNet.await'), style: 'cancel' },
        { text: I18n.t('common.startOpt'), onPress: () => save.run() },
      ],
    });
  };

  // This early return must stay below all the hooks, as React needs the same hooks in the same
  // order at each render. With 12 seconds left the bar stands at 100 * (30 - 12) / 30 = 60
  // percent.
  if (secondsLeft > 0) {
    return (
      <Screen>
        <RunProgress
          percent={(100 * (CHANNEL_CHANGE_SECONDS - secondsLeft)) / CHANNEL_CHANGE_SECONDS}
          figure={withUnit(secondsLeft, I18n.t('common.second'))}
          title={I18n.t('optimizeNet.manualTuning')}
          needsPhone
        >
          <Row icon="wifi" title={I18n.t('optimizeNet.briefLoss')} note={I18n.t('optimizeNet.briefLossNote')} />
        </RunProgress>
      </Screen>
    );
  }

  // The offer depends on the device's model. Without data the list is empty, so the picker has
  // nothing to choose from.
  const channelsOffered = ({ deviceType }: RatioApEntry, band: 0 | 1) =>
    query.data ? channelsFor(query.data, deviceType)[band ? 'high' : 'low'] : [];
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
          extraData={chosenChannels}
          keyExtractor={({ serialNumber }) => serialNumber}
          contentContainerStyle={{ padding: space.l }}
          renderItem={({ item: entry }) => (
            <Rows style={{ marginBottom: space.m }}>
              <DeviceRow device={entry} notes={[entry.serialNumber]} />
              {([0, 1] as const).map((band) => {
                const hasRadio = !!channelOf(entry, band);
                // Some countries allow no channels at 5 GHz.
                const isBandAllowed = band === 0 || !!query.data?.indoor.high.length;
                if (!hasRadio || !isBandAllowed) return null;
                return (
                  <Row
                    key={band}
                    title={I18n.t(bandTitles[band])}
                    value={namedChannel(shownChannelOf(entry, band))}
                    onPress={() => setOpenRadio({ entry, band })}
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
        isOpen={!!openRadio}
        modalTitle={openRadio && I18n.t(bandTitles[openRadio.band])}
        initItem={openRadio && channelText(channelOf(openRadio.entry, openRadio.band))}
        dataList={openRadio ? channelsOffered(openRadio.entry, openRadio.band).map(channelText) : []}
        onCloseModal={(confirmed, choice) => {
          // The labels in `dataList` come from this same list in the same order, so the position
          // in the answer finds the raw channel again.
          const channel = openRadio && choice && channelsOffered(openRadio.entry, openRadio.band)[choice.scrollIndex];
          if (confirmed && channel) {
            const { entry, band } = openRadio;
            // After a save without an answer, the device's channel is unknown.
            const isSame = !hasTried.current && channel === partOf(entry.channel, band);
            // Going back to the device's own channel hands over undefined instead of a pick. For
            // an entry with '6,149' and band 1, picking '149' passes undefined and '161' passes
            // '161'. After a first attempt '149' is passed as well, so that it is sent again. The
            // updater form builds on the latest picks.
            setChosenChannels((channels) =>
              withChannel(channels, entry.serialNumber, channelFields[band], isSame ? undefined : channel),
            );
          }
          setOpenRadio(undefined);
        }}
      />
    </Screen>
  );
}
