import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Failure } from '#/components/screen/Failure';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { LinkChain } from './LinkChain';
import { GameCard, SpeedCard, VideoCard } from './ReportCards';
import { type DepthTest, runDepthTest } from './runDepthTest';
import { Stopped } from './Stopped';

const t = I18n.t;

type LinkTestState = { isRunning?: boolean; test?: DepthTest; fault?: string };

/**
 * Shows how fast the Internet is on this phone, and what that is enough for. At a press, measures each link between
 * the phone and the Internet, and shows which one slows the phone down.
 */
export default function SpeedTestResult({ route }: ScreenProps<'SpeedTestResult'>) {
  const { network, testResult, netRss } = route.params;
  const { download, delay, ssidName, isOvraDevice } = testResult;
  useHeader({
    title: t('speedTest.testSpeedReport'),
    subtitle: ssidName || t('speedTest.unconnectWifi'),
    right: Constant.isIntlVersion()
      ? undefined
      : { label: t('speedTest.feedback'), onPress: () => navigate('Suggestion') },
  });
  const [{ isRunning, test, fault }, setState] = useState<LinkTestState>({});
  const runningTest = useRef<AbortController>(undefined);
  useEffect(() => () => runningTest.current?.abort(), []);

  /**
   * Measures the links between the phone and the Internet, and shows each result at once. An error stands beside what
   * was measured before.
   */
  const startLinkTest = async () => {
    trackEvent(eventRecords.evDepthTest);
    const controller = new AbortController();
    runningTest.current = controller;
    setState({ isRunning: true });
    try {
      await runDepthTest({ network, testResult, netRss }, controller.signal, (state) =>
        setState({ isRunning: true, test: state }),
      );
      setState((current) => ({ ...current, isRunning: false }));
    } catch (error) {
      if (controller.signal.aborted) return;
      // The user has given no password for the devices: the page offers the test again.
      if (error instanceof Stopped) return setState({});
      // What was measured before the error stays.
      setState(({ test }) => ({ test, fault: (error as Error).message }));
    }
  };

  const verdict = test?.verdict;
  // Only the devices of a network (`isOvraDevice`: one has answered) can measure the links.
  const canMeasure = !!ssidName && (isOvraDevice || !!network);
  return (
    <Screen>
      <View style={styles.head}>
        <Text style={styles.broadband}>{t('depthNetSpeed.speedEquivalent', { speed: Math.ceil(download) })}</Text>
        {verdict ? (
          <Text role="heading" aria-live="polite" style={[type.title, verdict.weakLink && styles.weak]}>
            {verdict.text}
          </Text>
        ) : null}
        {verdict?.slowest ? <Text style={type.text}>{verdict.slowest}</Text> : null}
        {verdict?.airHint ? <Text style={type.text}>{verdict.airHint}</Text> : null}
        {test?.unmeasured.length ? (
          <Text style={type.note}>{t('speedTest.notMeasured', { list: test.unmeasured.join(', ') })}</Text>
        ) : null}
        {isRunning ? <ActivityIndicator text={t(test ? 'speedTest.depthMeasuring' : 'speedTest.loggingDev')} /> : null}
      </View>
      {fault ? <Failure title={t('speedTest.stopped')} message={fault} onRetry={startLinkTest} /> : null}
      {canMeasure && !isRunning && !test && !fault ? (
        <Card>
          <Text style={type.text}>{t('speedTest.depthMeasureViewMore')}</Text>
          <Button type="primary" onPress={startLinkTest}>
            {t('depthNetSpeed.depthTestSpeed')}
          </Button>
        </Card>
      ) : null}
      <SpeedCard test={testResult} />
      <VideoCard download={download} />
      <GameCard download={download} delay={delay} />
      {test ? <LinkChain test={test} /> : null}
      {ssidName ? (
        <Rows>
          <Row
            icon="wifi"
            title={t('speedTest.netInfo')}
            onPress={() => navigate('NetTestInfo', { testResult, apVersion: test?.apInfo?.software_version })}
          />
        </Rows>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { gap: space.xs, paddingHorizontal: space.xs },
  broadband: { ...type.text, color: Colors.text2 },
  weak: { color: tones.danger.text },
});
