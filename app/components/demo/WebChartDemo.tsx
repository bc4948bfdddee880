import { useRef, useState } from 'react';
import { Image, StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Echarts, type EchartsRef } from '../chart/Echarts';
import { TrendSeriesChart } from '../chart/TrendSeriesChart';
import { Button } from '../kit/Button';
import { Segments } from '../screen/Segments';
import { type } from '../theme';
import { dayOfClients } from './dayOfClients';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

const neighbours = [
  { ssid: 'Harbour View', channel: 6, signal: -41, color: Colors.primary5 },
  { ssid: 'Café <b>Möwe</b>', channel: 1, signal: -58, color: Colors.success5 },
  { ssid: 'Office-5F', channel: 11, signal: -66, color: '#E09A2B' },
  { ssid: '隔壁的网络', channel: 4, signal: -79, color: '#7A5AE0' },
];

/** The chart's places from left to right. Those outside 1 to 13 are no channels, but the arches reach into them. */
const positions = Array.from({ length: 17 }, (_, index) => index - 1);

/** The three points of an arch: its feet, two channels to each side, and its top. */
const archOf = (channel: number, signal: number) =>
  positions.map((position) => {
    if (position === channel) return signal;
    return Math.abs(position - channel) === 2 ? -100 : null;
  });

/** Each network is an arch over the four channels that it disturbs. */
const channelChart = {
  grid: { left: 8, right: 12, top: 24, bottom: 8, containLabel: true },
  tooltip: { trigger: 'item', formatter: '{a}: {c} dBm' },
  xAxis: {
    type: 'category',
    boundaryGap: false,
    data: positions.map((position) => (position > 0 && position < 14 ? position : '')),
  },
  yAxis: { type: 'value', min: -100, max: -20, splitNumber: 4, name: 'dBm' },
  series: neighbours.map(({ ssid, channel, signal, color }) => ({
    type: 'line',
    name: ssid,
    smooth: 0.5,
    connectNulls: true,
    symbol: 'circle',
    symbolSize: 5,
    lineStyle: { color, width: 2 },
    itemStyle: { color },
    data: archOf(channel, signal),
    markPoint: {
      symbol: 'rect',
      symbolSize: 1,
      data: [{ type: 'max', label: { show: true, position: 'top', formatter: ssid, color, fontSize: 10 } }],
    },
  })),
};

/** Shows a sample chart of Wi-Fis by channel. The user can press one, or make a picture of the chart. */
function Channels() {
  const chart = useRef<EchartsRef>(null);
  const [picture, setPicture] = useState<string | null>(null);
  const [pressedWifi, setPressedWifi] = useState('');
  return (
    <>
      <Echarts
        ref={chart}
        height={240}
        option={channelChart}
        onPress={(details) => setPressedWifi((details as { seriesName?: string }).seriesName ?? '')}
      />
      <Text style={type.note}>{pressedWifi || words('Press a peak.', '点击峰值。')}</Text>
      <Button onPress={() => chart.current?.getImage(setPicture)}>{words('Take a picture', '生成图片')}</Button>
      {picture ? <Image source={{ uri: picture }} resizeMode="contain" style={styles.picture} /> : null}
    </>
  );
}

/** Returns the chart library's settings for a coloured line. The area below it fades out towards the bottom. */
const lineWith = (name: string, color: string, data: number[]) => ({
  name,
  type: 'line',
  smooth: true,
  data,
  itemStyle: { normal: { lineStyle: { color, width: 2 }, color } },
  areaStyle: {
    normal: {
      color: {
        type: 'linear',
        x: 0,
        y: 0,
        x2: 0,
        y2: 1,
        colorStops: [
          { offset: 0, color: `${color}40` },
          { offset: 1, color: `${color}00` },
        ],
      },
    },
  },
});

const traffic = () => ({
  timeData: dayOfClients.map(({ time }) => time),
  data: [
    lineWith(
      words('Upload', '上行'),
      Colors.success5,
      dayOfClients.map(({ upload }) => upload),
    ),
    lineWith(
      words('Download', '下行'),
      Colors.primary5,
      dayOfClients.map(({ download }) => download),
    ),
  ],
});

/** A new network has only one reading. */
const firstReading = () => {
  const { timeData, data } = traffic();
  return {
    timeData: timeData.slice(0, 1),
    data: data.map((series) => ({ ...series, data: series.data.slice(0, 1) })),
  };
};

const states = ['full', 'first', 'loading', 'failed', 'empty'] as const;

const trafficIn = (state: (typeof states)[number]) => {
  if (state === 'full') return traffic();
  return state === 'first' ? firstReading() : {};
};

/**
 * Shows the traffic of a day. The user chooses a state of the chart: with all readings, with only the first, loading,
 * failed or empty.
 */
function Traffic() {
  const [state, setState] = useState<(typeof states)[number]>('full');
  const names = [
    words('Full', '正常'),
    words('First', '首个'),
    words('Loading', '加载'),
    words('Failed', '失败'),
    words('Empty', '空'),
  ];
  return (
    <>
      <Segments
        options={states.map((value, index) => ({ value, label: names[index] as string }))}
        value={state}
        onChange={setState}
      />
      <TrendSeriesChart
        echartData={trafficIn(state)}
        title="Mbps"
        loading={state === 'loading'}
        loadingError={state === 'failed'}
        reloadData={() => setState('full')}
      />
    </>
  );
}

/** Shows charts that a web page inside the application draws. */
export default function WebChartDemo() {
  return (
    <DemoScreen title={words('Charts from a page', '网页图表')}>
      <Sample title={words('Traffic, last 24 hours', '最近 24 小时流量')}>
        <Traffic />
      </Sample>
      <Sample title={words('Channels around here, 2.4 GHz', '周边信道，2.4 GHz')}>
        <Channels />
      </Sample>
    </DemoScreen>
  );
}

const styles = StyleSheet.create({
  picture: { width: '100%', height: 200, borderRadius: 12, borderWidth: 1, borderColor: Colors.line2 },
});
