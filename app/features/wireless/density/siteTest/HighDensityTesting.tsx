import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { macText } from '#/core/helpers/mac';
import { useIsInFront } from '#/core/inFront';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { useRun } from '#/core/useRun';
import { MakerTile } from '#/features/clients';
import { ChannelCircles } from './ChannelCircles';
import { followTest, getHighDensityWifiSTA, type TestPhone, type TestRecord } from './siteTestRun';

const POLL_INTERVAL_MS = 5000;
const RESULT_DELAY_MS = 3000;

const words = (key: string, params?: object) => I18n.t(`highDensity.${key}`, params);

/** Says how long the test still takes. Undefined until there is an estimate. */
const remainingTimeText = ({ exceptSconds }: TestRecord) => {
  const exceptMin = Math.round(Number(exceptSconds) / 6) / 10;
  return exceptMin ? words('testingTime', { exceptMin }) : undefined;
};

const PhoneRow = ({ phone }: { phone: TestPhone }) => (
  <Row
    title={
      <View style={styles.phone}>
        <MakerTile client={phone} fromNimbo />
        <View style={styles.words}>
          <Text style={type.row}>{macText(phone.staMac)}</Text>
          <Text style={type.note}>
            {`${labelled(`11AC ${words('agreement')}`, phone.linkMode ?? '--')}   |   ${labelled(words('dualFrequency'), phone.is5g ? '2.4g,5g' : '2.4g')}`}
          </Text>
        </View>
      </View>
    }
  />
);

/**
 * Runs the test for crowded rooms as soon as the page opens. Shows its progress, the rate of each channel and the
 * phones on the test Wi-Fi, and at the end opens the result.
 */
export default function HighDensityTesting({ route }: ScreenProps<'HighDensityTesting'>) {
  const { network, fromNimbo, sn } = route.params;
  useHeader({ title: I18n.t('toolkit.highDensityEnvTesting'), subtitle: network.networkName });
  const newTest = () => ({ startedAt: Date.now(), follow: followTest(network, sn) });
  const [{ startedAt, follow }, setTest] = useState(newTest);
  const [isDone, setDone] = useState(false);
  const query = useRun(['densityTest', sn, startedAt], follow, POLL_INTERVAL_MS, () => setDone(true));
  const phones = useRead(
    ['densityPhones', sn, startedAt],
    () => getHighDensityWifiSTA(network, sn),
    query.data?.isRunning ? POLL_INTERVAL_MS : undefined,
  );

  const record = query.data?.record;
  const showResult = () => {
    setDone(false);
    if (!record) return;
    navigate('HighDensityResult', { network, fromNimbo, problemResult: record, callBack: () => setTest(newTest) });
  };
  const latestShowResult = useRef(showResult);
  latestShowResult.current = showResult;
  const isFocused = useIsInFront();
  useEffect(() => {
    if (!isDone || !isFocused) return;
    const timer = setTimeout(() => latestShowResult.current(), RESULT_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isDone, isFocused]);

  const hasEnded = query.data?.isRunning === false;
  return (
    <Screen
      foot={
        hasEnded ? (
          <Button type="primary" onPress={showResult}>
            {words('seeResult')}
          </Button>
        ) : undefined
      }
    >
      <Reading
        query={query}
        loading={<RunProgress title={words('testTriggerLoading')} needsPhone />}
        failure={words('notBegun')}
      >
        {({ record: currentRecord }) => (
          <>
            <RunProgress
              percent={currentRecord.completePercent ?? 0}
              title={words(hasEnded ? 'tested' : 'testing')}
              note={hasEnded ? undefined : remainingTimeText(currentRecord)}
              needsPhone
            />
            <ChannelCircles record={currentRecord} />
            <Rows title={words('phoneWifi')}>
              {phones.data?.length ? (
                phones.data.map((phone) => <PhoneRow key={phone.mac} phone={phone} />)
              ) : (
                <Row icon="terminal" title={words('noPhones')} note={words('noPhonesTip')} />
              )}
            </Rows>
          </>
        )}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({
  phone: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1, gap: 1 },
});
