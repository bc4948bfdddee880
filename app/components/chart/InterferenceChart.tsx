import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled, listed, sentences } from '#/core/text/phrases';
import { usePageWidth } from '../pageWidth';
import { Card } from '../screen/Card';
import { Tabs } from '../screen/Tabs';
import { space, type Tone, type } from '../theme';
import { Echarts } from './Echarts';
import type { Speech } from './figures';
import {
  type CurveTab,
  curveTabs,
  type InterferenceCurves,
  type InterfereScanEntry,
  interferenceCurves,
} from './interferenceCurves';

/** Returns how busy a channel is, by the percentage of time in which it is used. */
export const loadOf = (share: number): [tone: Tone, text: string] => {
  if (share >= 80) return ['danger', 'NetCheck.block'];
  return share >= 60 ? ['warning', 'NetCheck.busy'] : ['success', 'NetCheck.better'];
};

type Series = InterferenceCurves['series'];

const peakOf = ({ data }: Series[number]) => {
  const level = Math.max(...data.map((value) => value ?? -Infinity));
  return { level, slot: data.indexOf(level) };
};

/** Sorts the Wi-Fis by strength, with the joined one in front. */
const strongestFirst = (series: Series, joinedSsid?: string) =>
  [...series].sort(
    (a, b) => Number(b.ssid === joinedSsid) - Number(a.ssid === joinedSsid) || peakOf(b).level - peakOf(a).level,
  );

const NAME_WIDTH = 90;
/** How far the arch of a narrow channel reaches to either side, in slots of the axis. */
const ARCH_REACH = 2;
const LINE_HEIGHT_DBM = 4;

/**
 * Returns the Wi-Fis whose names stand in the chart: those that have no stronger one close by, and whose names don't
 * cover each other. The joined Wi-Fi has precedence. `nameSlots`: the width of a name, in slots of the axis.
 */
const wifisToName = (series: Series, nameSlots: number, joinedSsid?: string): Set<Series[number]> => {
  const peaks = strongestFirst(series, joinedSsid).map((wifi) => ({ wifi, ...peakOf(wifi) }));
  const namedPeaks: typeof peaks = [];
  for (const peak of peaks) {
    const distanceTo = (otherPeak: { slot: number }) => Math.abs(otherPeak.slot - peak.slot);
    const isJoined = peak.wifi.ssid === joinedSsid;
    // Other Wi-Fis can't take the joined one's name away.
    const rivals = isJoined ? peaks.filter(({ wifi }) => wifi.ssid === joinedSsid) : peaks;
    const isBelowArch = rivals.some((rival) => distanceTo(rival) <= ARCH_REACH && rival.level > peak.level);
    const isOnName = namedPeaks.some(
      (namedPeak) => distanceTo(namedPeak) < nameSlots && Math.abs(namedPeak.level - peak.level) <= LINE_HEIGHT_DBM,
    );
    if (!isBelowArch && !isOnName) namedPeaks.push(peak);
  }
  return new Set(namedPeaks.map(({ wifi }) => wifi));
};

/** The text counts the Wi-Fis; each moment is one of them, the strongest last. */
const speechOf = (tab: CurveTab, { series, labels }: InterferenceCurves): Speech => {
  const peaks = series.map((wifi) => ({ ssid: wifi.ssid, ...peakOf(wifi) })).sort((a, b) => a.level - b.level);
  const moments = peaks.map(({ ssid, level, slot }) =>
    listed([ssid, withUnit(level, 'dBm'), labelled(I18n.t('HighDensityLumo.channel'), labels[slot])]),
  );
  return { text: I18n.t('NetCheck.heardWifis', { count: series.length, band: tab }), moments };
};

/** How many Wi-Fis are on each channel: low bars behind the arches. */
const countsOf = (bars: number[]) => ({
  type: 'bar',
  yAxisIndex: 1,
  data: bars.map((count) => count || null),
  barWidth: 14,
  itemStyle: { color: Colors.text4 },
  label: { show: true, position: 'insideBottom', color: Colors.text1, fontSize: 10 },
});

/**
 * Returns the chart library's settings for the arch of one Wi-Fi. `isNamed`: its name stands at the top. `isPale`: the
 * phone has joined another Wi-Fi, which stands out.
 */
const archOf = ({ name, ssid, color, data }: Series[number], isJoined: boolean, isPale: boolean, isNamed: boolean) => ({
  type: 'line',
  name,
  smooth: 0.5,
  connectNulls: true,
  symbol: 'none',
  z: isJoined ? 3 : 2,
  lineStyle: { color, width: isJoined ? 3 : 1.5, opacity: isPale ? 0.4 : 1 },
  areaStyle: { color, origin: 'start', opacity: isJoined ? 0.2 : 0 },
  itemStyle: { color },
  data,
  markPoint: {
    symbol: 'rect',
    symbolSize: 1,
    symbolOffset: [0, 3],
    itemStyle: { color: 'transparent' },
    data: [
      {
        type: 'max',
        // The chart would replace "{c}" in a name by a value.
        name: ssid.replaceAll('{', '{\u200B'),
        label: {
          show: isNamed,
          position: 'top',
          formatter: '{b}',
          color: Colors.text1,
          fontSize: 10,
          fontWeight: isJoined ? 'bold' : 'normal',
          width: NAME_WIDTH,
          overflow: 'truncate',
        },
      },
    ],
  },
});

/**
 * Returns the chart library's settings for the whole chart: a bar for the number of Wi-Fis on each channel, and an arch
 * for each Wi-Fi. `width`: of the plot.
 */
const optionOf = ({ series, bars, labels, top }: InterferenceCurves, width: number, joinedSsid?: string) => {
  const namedWifis = wifisToName(series, Math.ceil((NAME_WIDTH * (labels.length - 1)) / width), joinedSsid);
  const isJoined = ({ ssid }: Series[number]) => ssid === joinedSsid;
  const hasJoined = series.some(isJoined);
  return {
    grid: { left: 8, right: 12, top: 28, bottom: 8, containLabel: true },
    xAxis: { type: 'category', boundaryGap: false, data: labels, axisTick: { show: false } },
    yAxis: [
      { type: 'value', min: -100, max: top, name: 'dBm' },
      // The bars stay in the lowest quarter, below the arches.
      { type: 'value', show: false, min: 0, max: 4 * Math.max(...bars, 1) },
    ],
    series: [
      countsOf(bars),
      ...series.map((wifi) => archOf(wifi, isJoined(wifi), hasJoined && !isJoined(wifi), namedWifis.has(wifi))),
    ],
  };
};

const MAX_NAMES = 8;

/**
 * Lists the Wi-Fis' names with their colours: first the highlighted one, then the strongest. If there are too many, it
 * says how many are left out.
 */
const Names = ({ series, highlightedSsid }: { series: Series; highlightedSsid?: string }) => {
  const colors = [...new Map(strongestFirst(series, highlightedSsid).map(({ ssid, color }) => [ssid, color]))];
  const omittedCount = colors.length - MAX_NAMES;
  return (
    <View style={styles.names} aria-hidden>
      {colors.slice(0, MAX_NAMES).map(([ssid, color]) => (
        <View key={ssid} style={styles.name}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Text numberOfLines={1} style={[styles.word, ssid === highlightedSsid && styles.highlighted]}>
            {ssid}
          </Text>
        </View>
      ))}
      {omittedCount > 0 ? <Text style={type.note}>{`+${omittedCount}`}</Text> : null}
    </View>
  );
};

type Props = {
  tab: CurveTab;
  onTab: (tab: CurveTab) => void;
  scan: InterfereScanEntry[];
  /** The network's own Wi-Fi always has the same colour. */
  mainSsid?: string;
  highlightedSsid?: string;
};

const CARD_AND_AXIS_WIDTH = 100;

/** The Wi-Fis of one band as arches over their channels. */
export function InterferenceChart({ tab, onTab, scan, mainSsid, highlightedSsid = mainSsid }: Props) {
  const width = usePageWidth() - CARD_AND_AXIS_WIDTH;
  const curves = useMemo(() => interferenceCurves(tab, scan, mainSsid), [tab, scan, mainSsid]);
  const option = useMemo(() => optionOf(curves, width, highlightedSsid), [curves, width, highlightedSsid]);
  const speech = useMemo(() => speechOf(tab, curves), [tab, curves]);
  return (
    <Card>
      <Tabs tabs={curveTabs.map((value) => ({ value, label: value }))} value={tab} onChange={onTab} />
      {/* The chart merges new options into old ones, so another number of arches needs a new chart. */}
      <Echarts key={`${tab} ${curves.series.length}`} height={280} option={option} speech={speech} />
      <Names series={curves.series} highlightedSsid={highlightedSsid} />
      <Text style={type.note}>{sentences(I18n.t('NetCheck.curvesNote'), I18n.t('NetCheck.countsNote'))}</Text>
    </Card>
  );
}

const styles = StyleSheet.create({
  names: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.m, rowGap: space.xs },
  name: { flexDirection: 'row', alignItems: 'center', gap: space.xs, maxWidth: '100%' },
  dot: { width: 8, height: 8, borderRadius: 4 },
  word: { ...type.note, flexShrink: 1 },
  highlighted: { fontWeight: '600', color: Colors.text1 },
});
