import { StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { usePageWidth } from '../pageWidth';
import { Empty } from '../screen/Empty';
import { Failure } from '../screen/Failure';
import { Skeleton } from '../screen/Skeleton';
import { textWidth } from '../textWidth';
import { space } from '../theme';
import type { ChartOption } from './chartPage';
import { Echarts } from './Echarts';
import { speechOfOption } from './figures';

type Props = {
  /** Labels and series in the chart library's format; an empty record when there is nothing to draw. */
  echartData: { timeData?: string[]; data?: object[] };
  /** The unit. */
  title?: string;
  /** The figures count things, so that the scale has whole steps. */
  isCount?: boolean;
  /** Shown beside the unit, such as whose clock the times follow. */
  note?: string;
  loading?: boolean;
  loadingError?: boolean;
  network?: unknown;
  reloadData?: () => void;
};

const HEIGHT = 220;

/** A reading between gaps has no line, so it must show as a dot. */
const hasLoneReading = ({ data = [] }: { data?: unknown[] }) => {
  const hasValue = (index: number) => data[index] !== undefined && data[index] !== null && data[index] !== '-';
  return data.some((_, index) => hasValue(index) && !hasValue(index - 1) && !hasValue(index + 1));
};

const LEGEND_SIGN = { itemWidth: 12, itemHeight: 4, itemGap: 10 };

/** How high the legend is, with the room above it. */
const legendHeight = (series: { name?: string }[], width: number) => {
  const length = series.reduce(
    (sum, { name = '' }) => sum + LEGEND_SIGN.itemWidth + 5 + textWidth(name) + LEGEND_SIGN.itemGap,
    0,
  );
  return length > width ? 54 : 32;
};

const trendOption = (timeData: string[], series: object[], width: number, unit = '', isCount = false): ChartOption => ({
  animationDuration: 300,
  grid: { left: 4, right: 12, top: 28, bottom: legendHeight(series, width), containLabel: true },
  legend: {
    bottom: 0,
    icon: 'roundRect',
    ...LEGEND_SIGN,
    textStyle: { color: Colors.text2, fontSize: 12 },
  },
  tooltip: { trigger: 'axis' },
  xAxis: { type: 'category', boundaryGap: timeData.length < 2, data: timeData },
  yAxis: { type: 'value', name: unit, nameTextStyle: { align: 'left' }, splitNumber: 4, minInterval: isCount ? 1 : 0 },
  series: series.map((line) => ({ symbol: 'circle', symbolSize: 5, showSymbol: hasLoneReading(line), ...line })),
});

/**
 * Shows a day of figures as lines or stacked bars. Without figures it says that they are loading, are missing or
 * couldn't be read.
 */
export function TrendSeriesChart({ echartData, title, isCount, note, loading, loadingError, reloadData }: Props) {
  const { timeData, data } = echartData;
  const width = usePageWidth() - 4 * space.l;
  if (timeData?.length && data?.length) {
    const option = trendOption(timeData, data, width, [title, note].filter(Boolean).join(' · '), isCount);
    const { text = '', moments = [] } = speechOfOption(option, title) ?? {};
    const speech = { text: sentences(text, note), moments };
    // The chart merges new options into old ones, so another number of series needs a new chart.
    return <Echarts key={data.length} height={HEIGHT} option={option} speech={speech} />;
  }
  const nothingToShow = loadingError ? (
    <Failure bare onRetry={reloadData} />
  ) : (
    <Empty bare icon="chart-line" title={I18n.t('components.noFigures')} text={I18n.t('components.noFiguresTip')} />
  );
  return <View style={styles.face}>{loading ? <Skeleton kind="block" bare /> : nothingToShow}</View>;
}

const styles = StyleSheet.create({ face: { minHeight: HEIGHT, justifyContent: 'center' } });
