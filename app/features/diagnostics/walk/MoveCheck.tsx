/*
 * Shows a walk that lives outside React: `createCheck` makes one `walk` object, which measures and
 * keeps the samples, and the screen subscribes to it and draws its current state. The walk runs
 * from mount to unmount, except while the sheet for a speed test is open. Its progress goes to the
 * network's check history along the way, which lets a broken-off walk be continued later. The
 * screen is left either through a question that discards the progress, or through the report,
 * which is saved first.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { LiveChart } from '#/components/chart/LiveChart';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Dialog } from '#/components/overlay/Dialog';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, replace, type ScreenProps, useBackButton } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { withoutSecrets } from '#/core/telemetry/secretFields';
import { userLogMaint } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n, withUnit } from '#/core/text/I18n';
import { keepAwake } from '#/platform/keepAwake';
import { wifiToJoin } from '#/services/device/phoneWifi';
import { addToCheckHistory, saveCheckHistory } from '../checkHistory';
import { missingWifi } from '../missingWifi';
import { createCheck } from './createCheck';
import { SpotSheet } from './SpotSheet';
import type { KeptChecks, NetCheckHistoryEntry } from './walkTypes';

const POP_UP_MS = 3000;

const words = (key: string, params?: object) => I18n.t(`NetCheck.${key}`, params);

/**
 * Measures the Wi-Fi while the user walks through the building, and shows the signal, the gateway's delay, and how
 * often the phone has changed its access point. Where he stops he can test the speed; at the end he opens the report.
 */
export default function MoveCheck({ route }: ScreenProps<'MoveCheck'>) {
  const { network, topoType, topoInfo, earlierWalk } = route.params;
  const { ssidList, mainSsid, lnid, nimboGroupId } = network;
  // Goes between the walk and the history, so that secret fields are removed from each part before
  // it is stored.
  const saveChecks = (part: KeptChecks) => addToCheckHistory(lnid, withoutSecrets(part));
  // The initializer runs for the first render only. Calling `createCheck` directly would make a
  // new walk at each render and lose the samples. `earlierWalk` is undefined for a new walk.
  const [walk] = useState(() => createCheck(network, (progress) => saveChecks({ progress }), earlierWalk));
  /** Ends the walk without a report, after asking the user. */
  const askToLeave = () =>
    Dialog.confirm({
      title: words('leave'),
      content: words('leaveNote'),
      confirmText: words('leaveAct'),
      onConfirmPress: async () => {
        // Stopping comes first, because a running walk reports its progress, which could put back
        // what the next call clears.
        walk.stop();
        // After this, the walk can't be continued.
        await saveChecks({ progress: undefined });
        back(route);
      },
    });
  // The phone's back button and the one in the header ask the same question, so neither drops a
  // walk by accident.
  useBackButton(askToLeave);
  useHeader({ title: words('wholeNetCheck'), subtitle: network.networkName, onBack: askToLeave });
  // React calls these functions without an object, so they must not depend on `this`. `get` has to
  // return the same object until something changes, or React would render without end.
  const { connectStatus, connectSsid, connectSsidRssi, signal, pings, historyRoaming, speedTestResult } =
    useSyncExternalStore(walk.subscribe, walk.get, walk.get);
  const [isTesting, setTesting] = useState(false);
  useEffect(() => {
    walk.start();
    walk.readDevices();
    // Handed over, not called: React calls it on unmount. By then the walk has often been stopped
    // already, by the report or by the leave dialog, so `stop` must bear a second call.
    return walk.stop;
  }, [walk]);
  // React takes whatever `keepAwake` returns as the cleanup for unmount.
  useEffect(keepAwake, []);

  const roamCount = historyRoaming.length;
  // Starts at the present count, so that old changes aren't announced. If a walk begins with 3
  // changes, the first message comes with the fourth.
  const announcedRoamCount = useRef(roamCount);
  useEffect(() => {
    if (roamCount > announcedRoamCount.current)
      toast.showTopTips(I18n.t('netRoaming.roamingCountPre', { count: roamCount }), POP_UP_MS);
    announcedRoamCount.current = roamCount;
  }, [roamCount]);

  // With advice about the Wi-Fi, the walk simply goes on. Otherwise it pauses until the sheet
  // closes. The sheet numbers the spot from the results so far: after 2 of them, the next is
  // number 3.
  const startSpeedTest = async () => {
    const wifiAdvice = await missingWifi(network);
    if (wifiAdvice) return toast.showCenterTips(wifiAdvice, POP_UP_MS);
    walk.stop();
    userLogMaint(userLogData.toolBox, userLogData.toolBox.networkTestStart, nimboGroupId, lnid);
    setTesting(true);
  };

  const openReport = async () => {
    // Taken before the wait below, so that `isHere` can tell afterwards whether the user is still
    // on this screen. If he left during the saving, the report is stored but doesn't open.
    const isHere = rememberScreen();
    walk.stop();
    // Read after `stop`, so that the report and the history get the same finished data.
    const testData = walk.result();
    // The report has to open again without the network's passwords.
    const entry: NetCheckHistoryEntry = { testData, network, topoType, topoInfo };
    await saveCheckHistory(lnid, withoutSecrets(entry));
    // The report opened now gets `network` as it is; the copy without secrets is for the history.
    // `replace` takes this screen off the way back, as its walk is over.
    if (isHere()) replace('NetCheckReport', { testData, network, topoType, topoInfo });
  };

  return (
    <Screen
      foot={[
        <Button key="spot" onPress={startSpeedTest}>
          {words('testHere')}
        </Button>,
        <Button key="report" type="primary" onPress={openReport}>
          {words('seeReport')}
        </Button>,
      ]}
    >
      <View style={styles.now}>
        {/* Screen readers announce when the phone leaves the Wi-Fi and when it is back, but not each sample. */}
        <View aria-live="polite" style={styles.place}>
          {connectStatus === 'normal' ? (
            <Text style={styles.text}>{words('onWifi', { ssid: connectSsid })}</Text>
          ) : (
            <Notice icon="wifi-off" text={words('offLineTip1', { ssid: wifiToJoin(ssidList, mainSsid) })} />
          )}
        </View>
        {connectSsidRssi === undefined ? null : <Text style={styles.text}>{withUnit(connectSsidRssi, 'dBm')}</Text>}
      </View>
      {/* Some phones don't tell their signal. */}
      {signal.times.length || !pings.times.length ? (
        <LiveChart title={words('signalNow')} name="dBm" series={signal} min={-100} restHeight={500} />
      ) : null}
      <LiveChart title={words('gatewayNow')} name="ms" series={pings} min={0} restHeight={500} />
      <Rows>
        <Row icon="swap-horizontal" title={words('changes')} value={roamCount} />
        <Row icon="speedometer" title={words('spots')} value={speedTestResult.length} />
      </Rows>
      {isTesting ? (
        <SpotSheet
          network={network}
          name={words('location', { number: speedTestResult.length + 1 })}
          onSpot={walk.addSpot}
          onFailed={walk.addFailedSpot}
          onClosed={() => {
            setTesting(false);
            // Resumes the same `walk` that `startSpeedTest` stopped, so `start` has to work more
            // than once on one object.
            walk.start();
          }}
        />
      ) : null}
    </Screen>
  );
}

/**
 * `place` takes the width that is left, which keeps the signal's number at the end of the row.
 */
const styles = StyleSheet.create({
  now: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  place: { flex: 1 },
  text: { ...type.text, color: Colors.text2 },
});
