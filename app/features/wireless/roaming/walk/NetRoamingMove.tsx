import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions } from 'react-native';
import { LiveChart } from '#/components/chart/LiveChart';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { PopUp } from '#/components/overlay/PopUp';
import { ActivityIndicatorText } from '#/components/screen/ActivityIndicatorText';
import { Notice } from '#/components/screen/Notice';
import { Pager } from '#/components/screen/Pager';
import { Screen } from '#/components/screen/Screen';
import { Tabs } from '#/components/screen/Tabs';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, isOpen, replace, type ScreenProps, useBackButton, useUnsaved } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { WifiEntry } from '#/platform/wifi';
import { checkWifiConnect, wifiToJoin } from '#/services/device/phoneWifi';
import { setFrequency } from './accessPoints';
import { pointName } from './changes';
import type { WalkState } from './createWalk';
import { RoamHistory } from './RoamHistory';
import { ScanSheet } from './ScanSheet';
import { SceneSheet } from './SceneSheet';
import { useExtraScan, useWalk } from './useWalk';

const SCAN_SECONDS = 20;
const MEASUREMENTS_PAGE = 0;
const CHANGES_PAGE = 1;

const words = (key: string, params?: object) => I18n.t(`netRoaming.${key}`, params);

const headerOf = ({ connectStatus, frequency }: WalkState, mainSsid = '') => {
  if (connectStatus === 'normal') {
    const band = setFrequency(frequency);
    return { title: band ? `${mainSsid} (${band})` : mainSsid };
  }
  const title = connectStatus === 'dropped' ? words('offLineText') : I18n.t('NetCheck.connectOtherWiFi');
  return { title, subtitle: I18n.t('NetCheck.plsConnect', { ssid: mainSsid }) };
};

type Message = { icon?: string; isGood?: boolean; text: string };

/**
 * Measures signal and ping while the user walks through the building, and lists each change to another access point. He
 * can pause the test, judge the changes, scan for access points and open the result.
 */
export default function NetRoamingMove({ route }: ScreenProps<'NetRoamingMove'>) {
  const { network, fromNimbo } = route.params;
  const mainSsid = wifiToJoin(network.ssidList, network.mainSsid);
  const { width } = useWindowDimensions();
  const { walk, state, isStarting } = useWalk(network);
  const { isPaused, connectStatus, history, point, rssi } = state;
  const { data } = useRead(['roaming', network.lnid, 'devices'], () => getDevicesList(network, fromNimbo));
  const allDeviceList = data?.deviceList ?? [];

  const [page, setPage] = useState(MEASUREMENTS_PAGE);
  const [message, setMessage] = useState<Message>();
  /** The user is asked in what kind of place he has tested. Then the result opens. */
  const [isEnding, setEnding] = useState(false);
  const [heardWifis, showHeardWifis] = useState<WifiEntry[]>([]);
  // The first change opens the page with the changes, so that the user judges whether it was in time.
  const hasOneChange = history.length === 1;
  useEffect(() => {
    if (hasOneChange) setPage(CHANGES_PAGE);
  }, [hasOneChange]);
  const changePage = (nextPage: number) => {
    setPage(nextPage);
    const isJudged = history.at(-1)?.roamingTips?.some(({ isChecked }) => isChecked);
    // Reminds the user that he can judge changes, when he leaves the first one without a verdict.
    if (nextPage === MEASUREMENTS_PAGE && hasOneChange && !isJudged) setMessage({ text: words('showToast') });
  };

  const endWalk = () => {
    walk.pause();
    setEnding(true);
  };
  const askToLeave = (leavePage: () => void) =>
    void ask({
      title: I18n.t('common.notice'),
      message: words('leave'),
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel' },
        { text: words('leaveSure'), onPress: leavePage },
      ],
    });
  const leave = () => (walk.hasChanged() ? askToLeave(() => back(route)) : back(route));
  useBackButton(leave);
  useUnsaved(route.key, history.length ? askToLeave : undefined);
  const stop = () => {
    if (walk.hasChanged()) return endWalk();
    ask({
      title: I18n.t('common.notice'),
      message: words('isStopRoaming'),
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel' },
        { text: I18n.t('common.confirm'), onPress: walk.pause },
      ],
    });
  };
  const continueWalk = async () => {
    const { success } = await checkWifiConnect(network.ssidList, mainSsid);
    if (success) walk.start();
    else toast.showCenterTips(I18n.t('optimizeNet.connectSsid', { ssid: mainSsid }));
  };
  const pauseButton = isPaused
    ? { label: words('continueText'), onPress: continueWalk }
    : { label: words('stopTest'), onPress: stop };
  useHeader({
    ...headerOf(state, mainSsid),
    onBack: leave,
    right: connectStatus === 'normal' && !isStarting ? pauseButton : undefined,
  });

  const extraScan = useExtraScan(walk, (hasFoundPoints) =>
    setMessage({
      icon: hasFoundPoints ? 'dagou' : 'zhuyi',
      isGood: hasFoundPoints,
      text: words(hasFoundPoints ? 'netRoamingSuccess' : 'netRoamingFail'),
    }),
  );

  const showResult = (choice: { selectChannel: string } | null) => {
    // After a double press, the result is already open.
    if (!isOpen(route.key)) return;
    setEnding(false);
    replace('NetRoamingResult', {
      title: words('roamingResultText'),
      allDeviceList,
      historyRoaming: history,
      countNumRoaming: history.length,
    });
    walk.send(choice);
  };

  if (isStarting) {
    return (
      <Screen>
        <ActivityIndicatorText text={I18n.t('staffCompany.loadingText')} />
      </Screen>
    );
  }
  const isCutOff = connectStatus !== 'normal';
  const cutOffNotice = isCutOff ? <Notice icon="wifi-off" text={words('comeBack', { ssid: mainSsid })} /> : undefined;
  const standstillNotice = isPaused ? <Notice tone="primary" text={words('paused')} /> : cutOffNotice;
  const joinedPointText =
    point && words(rssi === undefined ? 'nowAt' : 'nowAtSignal', { name: pointName(point, allDeviceList), rssi });
  // iPhones don't report the signal.
  const hasNoSignal = point && !state.signal.times.length;
  const scanButton = (
    <Button key="scan" onPress={extraScan.scan}>
      {words('scanHere')}
    </Button>
  );
  return (
    <Screen
      scroll={false}
      top={
        <Tabs
          tabs={[
            { value: MEASUREMENTS_PAGE, label: words('measured') },
            { value: CHANGES_PAGE, label: words('changes'), count: history.length },
          ]}
          value={page}
          onChange={changePage}
        />
      }
      foot={
        history.length && (isPaused || isCutOff)
          ? [
              scanButton,
              <Button key="end" type="primary" onPress={endWalk}>
                {words('sceneBtnText')}
              </Button>,
            ]
          : scanButton
      }
    >
      <Pager width={width} page={page} onPage={changePage} style={styles.pages}>
        <ScrollView contentContainerStyle={styles.page}>
          {standstillNotice ?? <Text style={styles.now}>{joinedPointText ?? words('nowUnknown')}</Text>}
          {hasNoSignal ? null : <LiveChart title="RSSI(dBm)" name="RSSI" series={state.signal} min={-100} />}
          <LiveChart title="Ping(ms)" name="Ping" series={state.pings} />
        </ScrollView>
        <ScrollView contentContainerStyle={styles.page}>
          {standstillNotice}
          <Text role="heading" style={type.title}>
            {words('roamingCountPre', { count: history.length })}
          </Text>
          <RoamHistory
            allDeviceList={allDeviceList}
            historyRoaming={history}
            setRoamingTips={walk.setTip}
            showScanRoamingData={showHeardWifis}
          />
        </ScrollView>
      </Pager>
      <SceneSheet isOpen={isEnding} onClose={() => setEnding(false)} onResult={showResult} />
      <ScanSheet currentScanRoamingData={heardWifis} closeRoamModal={() => showHeardWifis([])} />
      <LoadingModal
        key={extraScan.presses}
        visible={extraScan.isScanning}
        txt={words('roamingLoadingText')}
        isTimeOutCloseModal
        timeOut={SCAN_SECONDS}
      />
      <PopUp
        visible={!!message}
        iconName={message?.icon}
        iconColor={message?.isGood ? Colors.success5 : Colors.warning5}
        showText={message?.text}
        sureText={I18n.t('common.gotit')}
        backdropPressToClose
        onClosed={() => setMessage(undefined)}
        isSureCallBack={() => setMessage(undefined)}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  pages: { flex: 1 },
  page: { padding: space.l, gap: space.m },
  now: { ...type.text, color: Colors.text2 },
});
