import { useMemo } from 'react';
import { Text } from 'react-native';
import { I18n } from '#/core/text/I18n';
import { Card } from '../screen/Card';
import { Tabs } from '../screen/Tabs';
import { type Tone, type } from '../theme';
import { Echarts } from './Echarts';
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

/** Those whose name has room above its arch: it would lie over that of a stronger one otherwise. */
const withRoom = (series: Series): Set<Series[number]> => {
  const peaks = series.map((one) => {
    const level = Math.max(...one.data.map((value) => value ?? -Infinity));
    return { one, level, slot: one.data.indexOf(level) };
  });
  const kept: typeof peaks = [];
  for (const peak of peaks.sort((a, b) => b.level - a.level)) {
    const isFree = kept.every(({ level, slot }) => Math.abs(slot - peak.slot) > 4 || level - peak.level > 3);
    if (isFree) kept.push(peak);
  }
  return new Set(kept.map(({ one }) => one));
};

const optionOf = (tab: CurveTab, scan: InterfereScanEntry[], mainSsid?: string) => {
  const { series, labels, top } = interferenceCurves(tab, scan, mainSsid);
  const named = withRoom(series);
  return {
    grid: { left: 8, right: 12, top: 28, bottom: 8, containLabel: true },
    xAxis: { type: 'category', boundaryGap: false, data: labels, axisTick: { show: false } },
    yAxis: { type: 'value', min: -100, max: top, name: 'dBm' },
    series: series.map((one) => {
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
                color,
                fontSize: 10,
                width: 90,
                overflow: 'truncate',
              },
            },
          ],
        },
      };
    }),
  };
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
  const option = useMemo(() => optionOf(tab, scan, mainSsid), [tab, scan, mainSsid]);
  return (
    <Card>
      <Tabs tabs={curveTabs.map((value) => ({ value, label: value }))} value={tab} onChange={onTab} />
      <Echarts key={tab} height={280} option={option} />
      <Text style={type.note}>{I18n.t('NetCheck.curvesNote')}</Text>
    </Card>
  );
}
