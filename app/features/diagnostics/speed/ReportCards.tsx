import { StyleSheet, Text, View } from 'react-native';
import { Echarts } from '#/components/chart/Echarts';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, numberText } from '#/core/text/I18n';
import type { PhoneTest } from './measurePhone';

const t = I18n.t;
const words = (key: string, params?: object) => t(`depthNetSpeed.${key}`, params);

const MAX_CHART_POINTS = 20;

const chartLine = (name: string, data: number[], color: string) => ({
  name,
  data: data.map((rate) => Number(rate.toFixed(2))),
  type: 'line',
  smooth: true,
  showSymbol: false,
  color,
  lineStyle: { width: 3 },
});

/** Returns the settings for a chart of the rates during a speed test. */
const chartOption = ({ speedData, speedUpload }: PhoneTest) => {
  const count = Math.min(MAX_CHART_POINTS, Math.max(speedData.length, speedUpload.length));
  return {
    grid: { left: 2, right: 2, top: 10, bottom: 2 },
    tooltip: { trigger: 'axis' },
    xAxis: {
      type: 'category',
      show: false,
      boundaryGap: false,
      data: Array.from({ length: count }, (_, index) => index),
    },
    yAxis: { type: 'value', show: false, min: 0 },
    series: [
      chartLine(words('downloadSpeed'), speedData, Colors.primary5),
      chartLine(words('uploadSpeed'), speedUpload, Colors.success5),
    ],
  };
};

function Rate({ icon, color, name, rate }: { icon: string; color: string; name: string; rate: number }) {
  return (
    <View accessible>
      <View style={styles.rate}>
        <Iconfont name={icon} size={16} color={color} />
        <Text style={type.note}>{name}</Text>
      </View>
      <Text style={type.title}>
        {numberText(rate, 2)} <Text style={type.note}>Mbps</Text>
      </Text>
    </View>
  );
}

/** Shows the measured download and upload rates, with a chart of how they went. */
export const SpeedCard = ({ test }: { test: PhoneTest }) => (
  <Card title={t('speedTest.upOrDownloadSpeed')}>
    <View style={styles.speed}>
      <View style={styles.rates}>
        <Rate icon="xiajiantou" color={Colors.primary5} name={words('downloadSpeed')} rate={test.download} />
        <Rate icon="shangjiantou" color={Colors.success5} name={words('uploadSpeed')} rate={test.upload} />
      </View>
      <View style={styles.chart}>
        <Echarts height={80} option={chartOption(test)} />
      </View>
    </View>
  </Card>
);

/** `from`: the Mbps that a quality needs. */
const qualities = [
  { name: '360p', from: 0 },
  { name: '480p', from: 1 },
  { name: '720p', from: 2 },
  { name: '1080p', from: 8 },
];

const videoLevel = (download: number) => qualities.findLastIndex(({ from }) => download >= from);

/** Shows the best video quality for which the download is fast enough. */
export function VideoCard({ download }: { download: number }) {
  const level = videoLevel(download);
  // The quality stands within the sentence, in a style of its own.
  const [textBefore, textAfter] = t('speedTest.currentSpeedCanSee', { quality: '|' }).split('|');
  return (
    <Card
      title={words('videoSpeed')}
      more={<Text style={type.note}>{words('loadSpeed', { speed: numberText(download, 2) })}</Text>}
    >
      <View style={styles.rate}>
        <Iconfont name="videospeed" size={20} color={Colors.text2} />
        <Text style={styles.grow}>
          {textBefore}
          <Text style={styles.quality}>{qualities[level]?.name}</Text>
          {textAfter}
        </Text>
      </View>
      <View style={styles.levels} aria-hidden>
        {qualities.map(({ name }, index) => (
          <View key={name} style={styles.level}>
            <View style={styles.track}>
              <View style={[styles.segment, index === 0 && styles.none, index > 0 && index <= level && styles.lit]} />
              <View style={[styles.point, index <= level && styles.lit]} />
              <View
                style={[styles.segment, index === qualities.length - 1 && styles.none, index < level && styles.lit]}
              />
            </View>
            <Text style={index === level ? styles.here : type.note}>{name}</Text>
          </View>
        ))}
      </View>
    </Card>
  );
}

const MIN_GAME_MBPS = 5;

const delayWord = (delay: number) => {
  if (delay < 50) return 'gameSmooth';
  return delay < 100 ? 'gamePlayable' : 'gameSlow';
};

/** Says how well online games run. Shows nothing if the delay is unknown or the download is too slow for games. */
export const GameCard = ({ download, delay }: { download: number; delay?: number }) =>
  delay && download > MIN_GAME_MBPS ? (
    <Card title={words('gameSpeed')} more={<Text style={type.note}>{words('averageSpeed', { delay })}</Text>}>
      <View style={styles.rate}>
        <Iconfont name="gaemspeed" size={20} color={Colors.text2} />
        <Text style={styles.grow}>{words(delayWord(delay))}</Text>
      </View>
    </Card>
  ) : null;

const styles = StyleSheet.create({
  speed: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  rates: { gap: space.s },
  rate: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  grow: { ...type.text, flex: 1 },
  quality: { fontWeight: '700' },
  chart: { flex: 1, minWidth: 100 },
  levels: { flexDirection: 'row' },
  level: { flex: 1, alignItems: 'center', gap: space.xs },
  track: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch' },
  segment: { flex: 1, height: 3, backgroundColor: Colors.line2 },
  none: { backgroundColor: 'transparent' },
  point: { width: 9, height: 9, borderRadius: 5, backgroundColor: Colors.text4 },
  lit: { backgroundColor: Colors.primary5 },
  here: { ...type.note, fontWeight: '700', color: Colors.text0 },
});
