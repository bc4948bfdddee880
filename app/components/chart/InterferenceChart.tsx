import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled, listed, sentences } from '#/core/text/phrases';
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

/** How busy a channel is that is in use for so many percent of the time. */
export const loadOf = (share: number): [tone: Tone, text: string] =>
  share >= 80
    ? ['danger', 'NetCheck.block']
    : share >= 60
      ? ['warning', 'NetCheck.busy']
      : ['success', 'NetCheck.better'];

type Series = InterferenceCurves['series'];

const peakOf = ({ data }: Series[number]) => {
  const level = Math.max(...data.map((value) => value ?? -Infinity));
  return { level, slot: data.indexOf(level) };
};

/** Those whose name has room above its arch: it would lie over that of a stronger one otherwise. */
const withRoom = (series: Series): Set<Series[number]> => {
  const peaks = series.map((one) => ({ one, ...peakOf(one) }));
  const kept: typeof peaks = [];
  for (const peak of peaks.sort((a, b) => b.level - a.level)) {
    const isFree = kept.every(({ level, slot }) => Math.abs(slot - peak.slot) > 4 || level - peak.level > 3);
    if (isFree) kept.push(peak);
  }
  return new Set(kept.map(({ one }) => one));
};

/** How many Wi-Fis there are, and each of them from the weakest to the strongest. */
const speechOf = (tab: CurveTab, { series, labels }: InterferenceCurves): Speech => {
  const peaks = series.map((one) => ({ ssid: one.ssid, ...peakOf(one) })).sort((a, b) => a.level - b.level);
  const moments = peaks.map(({ ssid, level, slot }) =>
    listed([ssid, `${level} dBm`, labelled(I18n.t('HighDensityLumo.channel'), labels[slot])]),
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
  label: { show: true, position: 'top', color: Colors.text2, fontSize: 10 },
});

const optionOf = ({ series, bars, labels, top }: InterferenceCurves) => {
  const named = withRoom(series);
  return {
    grid: { left: 8, right: 12, top: 28, bottom: 8, containLabel: true },
    xAxis: { type: 'category', boundaryGap: false, data: labels, axisTick: { show: false } },
    yAxis: [
      { type: 'value', min: -100, max: top, name: 'dBm' },
      { type: 'value', show: false, min: 0, max: 4 * Math.max(...bars, 1) },
    ],
    series: [
      countsOf(bars),
      ...series.map((one) => {
        const { name, ssid, color, data } = one;
        return {
          type: 'line',
          name,
          smooth: 0.5,
          connectNulls: true,
          symbol: 'none',
          lineStyle: { color, width: 2 },
          itemStyle: { color },
          data,
          markPoint: {
            symbol: 'rect',
            symbolSize: 1,
            symbolOffset: [0, 3],
            data: [
              {
                type: 'max',
                // "{c}" in a name would be read as one of the chart's marks.
                name: ssid.replaceAll('{', '{\u200B'),
                label: {
                  show: named.has(one),
                  position: 'top',
                  formatter: '{b}',
                  color: Colors.text1,
                  fontSize: 10,
                  width: 90,
                  overflow: 'truncate',
                },
              },
            ],
          },
        };
      }),
    ],
  };
};

/** Which Wi-Fi has which colour, the strongest first: not every arch has room for its name. */
const Names = ({ series }: { series: Series }) => {
  const strongest = [...series].sort((a, b) => peakOf(b).level - peakOf(a).level);
  const colors = new Map(strongest.map(({ ssid, color }) => [ssid, color]));
  return (
    <View style={styles.names} aria-hidden>
      {[...colors].map(([ssid, color]) => (
        <View key={ssid} style={styles.name}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Text numberOfLines={1} style={styles.word}>
            {ssid}
          </Text>
        </View>
      ))}
    </View>
  );
};

type Props = {
  tab: CurveTab;
  onTab: (tab: CurveTab) => void;
  scan: InterfereScanEntry[];
  /** The network's own Wi-Fi always has the same colour. */
  mainSsid?: string;
};

/** The Wi-Fis of one band as arches over their channels. */
export function InterferenceChart({ tab, onTab, scan, mainSsid }: Props) {
  const curves = useMemo(() => interferenceCurves(tab, scan, mainSsid), [tab, scan, mainSsid]);
  const option = useMemo(() => optionOf(curves), [curves]);
  const speech = useMemo(() => speechOf(tab, curves), [tab, curves]);
  return (
    <Card>
      <Tabs tabs={curveTabs.map((value) => ({ value, label: value }))} value={tab} onChange={onTab} />
      {/* A chart keeps what it isn't given anew: one with fewer arches has to begin again. */}
      <Echarts key={`${tab} ${curves.series.length}`} height={280} option={option} speech={speech} />
      <Names series={curves.series} />
      <Text style={type.note}>{sentences(I18n.t('NetCheck.curvesNote'), I18n.t('NetCheck.countsNote'))}</Text>
    </Card>
  );
}

const styles = StyleSheet.create({
  names: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.m, rowGap: space.xs },
  name: { flexDirection: 'row', alignItems: 'center', gap: space.xs, maxWidth: '100%' },
  dot: { width: 8, height: 8, borderRadius: 4 },
  word: { ...type.note, flexShrink: 1 },
});
