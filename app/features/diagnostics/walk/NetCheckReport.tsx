import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import type { WechatShareMessage } from '#/components/share/shareToWechat';
import { space, tones, type } from '#/components/theme';
import { ShareSheets } from '#/components/web/ShareSheets';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { toast } from '#/core/helpers/toast';
import { navigateByName, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { captureView } from '#/platform/screenshot';
import { dotRoamOverview, dotSpeedTestOverview, failedSpotOverview, outageOverview, rssiOverview } from './overviews';
import { ScoreBadge, scoreStyles } from './ScoreBadge';
import {
  channelState,
  dotSpeedTestScore,
  isShort,
  qualifyOf,
  roamingScore,
  rssiScore,
  type Score,
  singleDotSpeedTestScore,
  singleRoamingScore,
  sortRoamAndSpeedTest,
  verdictOf,
} from './scores';
import { Timeline } from './Timeline';
import type { NetCheckTest } from './walkTypes';

const words = (key: string, params?: object) => I18n.t(`NetCheck.${key}`, params);

type ReportPart = {
  title: string;
  score?: Score;
  /** How many of the events or tests were good enough. */
  goodPercent?: number;
  text: string;
  fault?: string;
};

/** Returns the three parts of the report: signal, roaming and speed. Those that were not measured have no score. */
const partsOf = ({
  rssiAllyData,
  historyRoaming,
  speedTestResult,
  outages,
  failedSpots,
}: NetCheckTest): ReportPart[] => {
  const signal = rssiScore(rssiAllyData);
  return [
    {
      title: words('signal'),
      score: rssiAllyData.length ? signal : undefined,
      text: rssiOverview(rssiAllyData, signal),
      fault: outageOverview(outages, speedTestResult),
    },
    {
      title: words('roaming'),
      score: historyRoaming.length ? roamingScore(historyRoaming) : undefined,
      goodPercent: qualifyOf(historyRoaming.map(singleRoamingScore)),
      text: dotRoamOverview(historyRoaming, speedTestResult),
    },
    {
      title: words('netSpeed'),
      score: speedTestResult.length ? dotSpeedTestScore(speedTestResult) : undefined,
      goodPercent: qualifyOf(speedTestResult.map(singleDotSpeedTestScore), failedSpots?.length),
      text: dotSpeedTestOverview(speedTestResult),
      fault: failedSpotOverview(failedSpots, speedTestResult),
    },
  ];
};

/**
 * Shows the report on a walk through the building: how good the Wi-Fi is, what happened on the way, and what can be
 * improved. The user can share it as a picture.
 */
export default function NetCheckReport({ route }: ScreenProps<'NetCheckReport'>) {
  const { testData, network, topoInfo } = route.params;
  const { checkStart, checkEnd, netDeviceStatus } = testData;
  const { upgradeInfo, aplist, verifiedUserName } = netDeviceStatus;
  useHeader({ title: words('testReport'), subtitle: network.networkName });
  const parts = partsOf(testData);
  const verdict = verdictOf(
    testData,
    parts.flatMap(({ score }) => score ?? []),
  );
  const entries = sortRoamAndSpeedTest(testData);

  const channelObj = channelState(aplist);
  const improvementCount = [
    !!topoInfo?.offlineCount,
    upgradeInfo.status === 'NEEDUPDATE',
    channelObj.show && channelObj.count > 0,
  ].filter(Boolean).length;

  const report = useRef<View>(null);
  const [message, setMessage] = useState<WechatShareMessage>();
  const drawPicture = useWrite(
    () =>
      captureView(report).catch((error) => {
        console.log('no picture of the report', `${error}`);
        toast.showCenterTips(words('imageFail'));
        return '';
      }),
    [],
    (imageUrl) => imageUrl && setMessage({ type: 'imageFile', title: words('testReport'), imageUrl }),
  );
  const share = () => {
    trackEvent(eventRecords.evShareNetCheckReport, network);
    drawPicture.run();
  };

  const day = formatDateTime(checkStart.time, 'yyyy-MM-dd');
  const from = formatDateTime(checkStart.time, 'hh:mm');
  const to = formatDateTime(checkEnd.time, 'hh:mm');
  return (
    <Screen
      style={styles.page}
      foot={
        <Button type="primary" loading={drawPicture.isBusy} onPress={share}>
          {words('share')}
        </Button>
      }
    >
      <View ref={report} collapsable={false} style={styles.report}>
        <Card>
          <View style={styles.verdict}>
            <Iconfont
              name={verdict.score ? scoreStyles[verdict.score].icon : 'help-circle'}
              size={40}
              color={verdict.score ? scoreStyles[verdict.score].color : Colors.text3}
            />
            <View style={styles.words}>
              <Text role="heading" style={type.title}>
                {words(verdict.text)}
              </Text>
              {verdict.score && isShort(testData) ? <Text style={type.text}>{words('shortWalk')}</Text> : null}
              <Text style={type.text}>{network.networkName}</Text>
              <Text style={type.note}>{`${day} ${from}–${to}`}</Text>
              {verifiedUserName ? (
                <Text style={type.note}>{words('checkedBy', { name: verifiedUserName })}</Text>
              ) : null}
            </View>
          </View>
        </Card>
        {parts.map(({ title, score, goodPercent, text, fault }) => (
          <Card key={title} title={title} more={<ScoreBadge score={score} />}>
            <Text style={type.text}>{text}</Text>
            {fault ? <Text style={styles.fault}>{fault}</Text> : null}
            {score && goodPercent !== undefined ? (
              <Text style={type.note}>{words('qualified', { percent: goodPercent })}</Text>
            ) : null}
          </Card>
        ))}
        {entries.length ? (
          <>
            <Text role="heading" style={type.header}>
              {words('course')}
            </Text>
            <Timeline
              entries={entries}
              pointNames={testData.pointNames}
              onInterferePress={({ scanResult, connectApInfo }) =>
                navigateByName('NetChannelInterfere', { scanResult, connectApInfo, network })
              }
            />
          </>
        ) : null}
      </View>
      {improvementCount ? (
        <Rows style={styles.items}>
          <Row
            icon="tune"
            title={words('toImprove')}
            note={words('foundAt', { time: formatDateTime(checkEnd.time, 'yyyy-MM-dd hh:mm') })}
            value={improvementCount}
            onPress={() => navigateByName('NetCheckOptimize', { network, upgradeInfo, channelObj })}
          />
        </Rows>
      ) : null}
      <ShareSheets
        order={message && { message }}
        onClosed={() => setMessage(undefined)}
        onShared={(to) => trackEvent(eventRecords[`evShareTo${to}`], words('reportShare'))}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { padding: 0, gap: 0 },
  report: { padding: space.l, gap: space.m, backgroundColor: Colors.bg1 },
  verdict: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  fault: { ...type.text, color: tones.warning.text },
  items: { marginHorizontal: space.l },
});
