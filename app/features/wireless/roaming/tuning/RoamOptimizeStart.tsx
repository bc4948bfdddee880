/*
 * Polls the saved settings together with the state of their last sending, and chooses from them
 * what to show: the reasons for the feature with a button to begin, or a switch, a summary and a
 * notice about the sending. `readStart` gathers all of this into one result, so the parts of the
 * page can't disagree. Only the switch writes from here; setting up, editing and sending again
 * open other pages with params built from the settings read. When `RoamOptimizeSend` has handed
 * over new settings, it emits `triggerUpload`, and this page reads again.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { MixSceneTip } from '#/components/network/MixSceneTip';
import { PopUp } from '#/components/overlay/PopUp';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { appEvents } from '#/core/events';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRun } from '#/core/useRun';
import { isMixAP } from '#/model/catalog/deviceKinds';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { platformName } from '#/platform/phone';
import { fillGroups } from './groups';
import { readGroupNames } from './readGroups';
import { sceneNames } from './sceneNames';
import { readRoamOptimize, readSending, type SceneOptimizeConf, switchRoamOptimize, tuningKey } from './service';

const words = (key: string, params?: object) => I18n.t(`roamOptimize.${key}`, params);

/**
 * Twice the interval of `RoamOptimizeSend`, where the user waits for the result.
 */
const POLL_INTERVAL_MS = 3000;

/**
 * Stands in when nothing is set up or the state can't be read. With an empty list and nothing
 * running, `SendingNotice` shows nothing.
 */
const noSending: Awaited<ReturnType<typeof readSending>> = { list: [], isRunning: false };

/** Reads the settings, and which access points have them. Groups whose names can't be read are left out. */
const readStart = async (network: NetworkRecord) => {
  // This read has to come first, because the group names depend on its `scene` and `groupType`.
  // Its failure isn't caught: without the settings there is nothing to show.
  const conf = await readRoamOptimize(network);
  // `conf` is still needed here, since its `apList` decides whether the page can offer the setup.
  if (!conf.enable) return { conf, groups: [], sending: noSending, isRunning: false };
  // Both reads run at once, and each catches its own failure, so a missing name or state costs
  // only its part of the page and the switch stays usable.
  const [groupNames, sending] = await Promise.all([
    readGroupNames(network, conf.scene, conf.groupType).catch(() => ({})),
    readSending(network).catch(() => noSending),
  ]);
  // `fillGroups` also returns groups without access points, which would have no level to show.
  const groups = fillGroups(groupNames, conf.apList).filter(({ list }) => list.length);
  // `isRunning` is repeated at the top, where the result of `readSending` has it too when
  // `RoamOptimizeSend` gives it to `useRun`.
  return { conf, groups, sending, isRunning: sending.isRunning };
};

/** Says that settings are being sent, or which access points have not taken them. */
const SendingNotice = ({ sending, onRetry }: { sending: typeof noSending; onRetry: () => void }) => {
  const { list, isRunning } = sending;
  // While the sending runs, refusals so far aren't mentioned; they are counted once it has ended.
  if (isRunning) return <LateNotice tone="primary" text={words('sending')} />;
  const count = list.filter(({ state }) => state === 'FAILED').length;
  // With 5 access points of which 2 have `FAILED`, the text gets a `count` of 2 and an `all` of 5.
  // Without a refusal there is no notice.
  return count ? (
    <LateNotice
      text={words('partlySent', { count, all: list.length })}
      action={I18n.t('common.retry')}
      onAction={onRetry}
    />
  ) : null;
};

const Reasons = () => (
  <Rows>
    <Row icon="walk" title={words('handOver')} note={words('handOverTip')} />
    <Row icon="access-point" title={words('coverage')} note={words('coverageTip')} />
    <Row icon="wifi" title={words('brief')} note={words('briefTip')} />
  </Rows>
);

/**
 * `groups` are those that `readStart` kept, so each has an access point and a level.
 */
type SettingsCardProps = { conf: SceneOptimizeConf; groups: ReturnType<typeof fillGroups>; onPress: () => void };

/** Shows the kind of place, and how many access points each group has and how far they reach. */
const SettingsCard = ({ conf, groups, onPress }: SettingsCardProps) => (
  <Card onPress={onPress}>
    <View style={styles.box}>
      <View style={[styles.dot, conf.isOpen && styles.on]} />
      <View style={styles.items}>
        <Text style={type.name}>{sceneNames()[conf.scene] ?? '--'}</Text>
        {groups.map(({ type: group, name, list, level }) => (
          <Text key={group} style={type.text}>
            {words('item', { name, count: list.length, level })}
          </Text>
        ))}
      </View>
      <Iconfont name="youbian" size={22} color={Colors.text3} />
    </View>
  </Card>
);

/**
 * Shows the settings that help clients change to a nearer access point. The user can switch them on or off, and edit
 * them. If nothing is set up yet, the page explains their use and offers to begin.
 */
export default function RoamOptimizeStart({ route }: ScreenProps<'RoamOptimizeStart'>) {
  // `topoType` isn't used here, only passed on to `NetRoamingIndex`.
  const { network, topoType } = route.params;
  useHeader({
    title: I18n.t('toolkit.roamingTuning'),
    subtitle: network.networkName,
    right:
      platformName === 'ios'
        ? undefined
        : {
            label: I18n.t('toolkit.netRoaming'),
            onPress: () => {
              trackEvent(eventRecords.evRecodeToGoRoamTesting);
              navigate('NetRoamingIndex', { network, topoType });
            },
          },
  });
  const key = tuningKey(network);
  const query = useRun(key, () => readStart(network), POLL_INTERVAL_MS);
  const { data, refetch } = query;
  // This page can still lie below the one that sends, so it has to be told to read again. The
  // effect returns the listener's `remove`, which ends the listening when the page closes.
  useEffect(() => appEvents.addListener('triggerUpload', () => void refetch()).remove, [refetch]);

  const [isAskingToSwitchOff, setAskingToSwitchOff] = useState(false);
  const switchTuning = useWrite((isOpen: boolean) => switchRoamOptimize(network, isOpen), key);
  // Switching on takes effect at once; switching off only opens the question, and `endQuestion`
  // does the rest.
  const switchOrAsk = (isOpen: boolean) => (isOpen ? switchTuning.run(true) : setAskingToSwitchOff(true));
  const endQuestion = (isConfirmed: boolean) => {
    // The question closes on either answer, before the write starts; progress then shows in the
    // switch row.
    setAskingToSwitchOff(false);
    if (!isConfirmed) return;
    trackEvent(eventRecords.evRecodeToCloseRoamOptimize);
    switchTuning.run(false);
  };

  // Editing and sending again start from the same params. `before` keeps the saved settings apart
  // from the values that the next pages change, and travels with them up to `sendRoamOptimize`.
  const paramsOf = (conf: SceneOptimizeConf) => {
    const { scene, groupType, list, apList } = conf;
    return { network, sceneType: scene, selectType: groupType, apList, before: { scene, groupType, list } };
  };
  const edit = (conf: SceneOptimizeConf) => {
    trackEvent(eventRecords.evRecodeToEditRoamOptimize);
    navigate('RoamOptimizePage', { ...paramsOf(conf), isEdit: true, sceneArr: sceneNames() });
  };
  // `RoamOptimizeSend` sends as soon as it opens, so a press on "Retry" needs no further step.
  const sendAgain = (conf: SceneOptimizeConf) => navigate('RoamOptimizeSend', paramsOf(conf));
  // Undefined until the first read is done. Because this and `data` are constants, TypeScript
  // knows in the button below that `data` is there.
  const maySetUp = data && !data.conf.enable && data.conf.apList.length > 0;
  // The notice appears only while the tuning is on, even if the last sending had refusals. A
  // network without access points gets the hint instead of all this.
  return (
    <Screen
      foot={
        maySetUp ? (
          <Button
            type="primary"
            onPress={() => navigate('RoamSelectScene', { network, apList: data.conf.apList, sceneArr: sceneNames() })}
          >
            {words('begin')}
          </Button>
        ) : undefined
      }
    >
      {isMixAP(network) ? (
        <MixSceneTip
          text={I18n.t('mixScene.roamTip')}
          explainText={I18n.t('mixScene.roamExplain')}
          type="roamOptimize"
          rightIcon
        />
      ) : null}
      <Reading
        query={query}
        isEmpty={({ conf }) => !conf.apList.length}
        empty={<Empty icon="access-point" title={words('noPoints')} text={words('noPointsTip')} />}
      >
        {({ conf, groups, sending }) =>
          conf.enable ? (
            <>
              {conf.isOpen ? <SendingNotice sending={sending} onRetry={() => sendAgain(conf)} /> : null}
              <Rows>
                <SwitchRow
                  title={I18n.t('toolkit.roamingTuning')}
                  value={conf.isOpen}
                  onChange={switchOrAsk}
                  loading={switchTuning.isBusy}
                />
              </Rows>
              <Text style={type.note}>{I18n.t('common.configed')}</Text>
              <SettingsCard conf={conf} groups={groups} onPress={() => edit(conf)} />
            </>
          ) : (
            <Reasons />
          )
        }
      </Reading>
      <PopUp
        visible={isAskingToSwitchOff}
        iconName="zhuyi"
        showText={words('comfirmCloseRoamOptimize')}
        sureText={I18n.t('vpnConfig.confirm')}
        calcelText={I18n.t('vpnConfig.cannel')}
        isSureCallBack={() => endQuestion(true)}
        isCancelCallBack={() => endQuestion(false)}
      />
    </Screen>
  );
}

/**
 * `on` has to follow `dot` in the style array, since the later background colour wins.
 */
const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: Colors.text4 },
  on: { backgroundColor: Colors.success5 },
  items: { flex: 1, gap: 2 },
});
