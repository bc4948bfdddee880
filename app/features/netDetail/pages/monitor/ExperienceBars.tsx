/*
 * Draws how well clients were served over time: overlapping bars for the counts per level,
 * measured on the left axis, and a line for the score, measured on the right one. The chart's data
 * holds the raw points and the counts of each point in the same order, so one index stands for the
 * same moment in the bars, the line, the label and the focus. Touching a moment is reported to the
 * parent through `onFocus`, and the focus comes back as `focusData`, which places the marker.
 */
import { StyleSheet, Text, View } from 'react-native';
import { BarOverlappingChart } from '#/components/chart/BarOverlappingChart';
import { Chart } from '#/components/chart/Chart';
import { DataLine } from '#/components/chart/DataLine';
import { FocusLine } from '#/components/chart/FocusLine';
import { speechOf } from '#/components/chart/figures';
import { XAxis } from '#/components/chart/XAxis';
import { YAxis } from '#/components/chart/YAxis';
import { usePageWidth } from '#/components/pageWidth';
import { space, type } from '#/components/theme';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { I18n, numberText } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { countsOf, type ExperienceChart, type Point, scoreOf } from './experience';
import type { FocusProps } from './focus';

export const SCORE_COLOR = '#f57106';

/**
 * The order is a contract: the position here picks the count in `countsOf` and in each entry of
 * `barData`, and the colour of its bar. Moving an entry without them would put wrong names on the
 * numbers. The colours must differ from each other and from `SCORE_COLOR`, as they serve as React
 * keys in `Moment`.
 */
export const levels = [
  { name: 'video', color: '#5ecd44' },
  { name: 'fine', color: '#008eff' },
  { name: 'bad', color: '#f1db47' },
  { name: 'notActive', color: '#cccccc' },
];

const colors = levels.map(({ color }) => color);
/** [0, 1, … top] */
const upTo = (top: number) => Array.from({ length: top + 1 }, (_, value) => value);
const percents = upTo(100);
/**
 * The line's height as a share of the chart, on the same scale from 0 to 100 as the right axis: a
 * score of 85 lies at 0.85.
 */
const scoreHeight = (point: Point) => scoreOf(point) / 100;

/**
 * Both sides together: a page 390 wide gets a chart of 366.
 */
const SIDE_MARGINS = 24;
const HEIGHT = 150;

/** Lists the values of one moment in the chart: how many clients were served how well, and the score. */
const Moment = ({ point, timezone }: { point: Point; timezone?: string }) => {
  const counts = countsOf(point);
  const rows = levels.map(({ name, color }, index) => ({
    name: I18n.t(`NetMonitor.levels.${name}`),
    color,
    value: counts[index],
  }));
  // Kept apart from the levels because it is a score and not a number of clients, then listed as
  // the last row.
  const score = { name: I18n.t('NetMonitor.experience'), color: SCORE_COLOR, value: numberText(scoreOf(point), 2) };
  return (
    <View style={styles.moment}>
      <Text style={styles.time}>{formatTimezoneTime(point.storageTimestamp, timezone ?? null, 'String')}</Text>
      {[...rows, score].map(({ name, color, value }) => (
        <View key={color} style={styles.row}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Text style={type.note}>{labelled(name, value)}</Text>
        </View>
      ))}
    </View>
  );
};

type Props = FocusProps & {
  /** Both come from `Fetch`. */
  data?: ExperienceChart;
  loading?: boolean;
  timezone?: string;
};

/**
 * Draws a bar for each moment, which shows how many clients were served how well, and the score as a line. Without
 * data, draws only the axes.
 */
export function ExperienceBars({ data, loading, timezone, focusData, onFocus }: Props) {
  const width = usePageWidth();
  const size = { width: width - SIDE_MARGINS, height: HEIGHT, accessibilityLabel: I18n.t('NetMonitor.staExp') };
  const titles = [I18n.t('NetMonitor.count'), I18n.t('NetMonitor.score')];
  // Nothing below has to cope with an empty list of points. The axes keep the same size and
  // titles, so the layout doesn't jump when data arrives.
  if (loading || !data?.rawData.length) {
    return (
      <Chart {...size}>
        <XAxis />
        <YAxis title={titles[0]} />
        <YAxis title={titles[1]} position="right" />
      </Chart>
    );
  }
  const { rawData, barData, maxCount } = data;
  const timeOf = ({ storageTimestamp }: Point) => formatTimezoneTime(storageTimestamp, timezone).time;
  // Turns the counts round for the spoken description, from one list per moment to one per level.
  // With [3, 5, 1, 0] and [2, 4, 0, 1], the first level gets 3, 2 and the second 5, 4.
  const lines = levels.map(({ name }, index) => ({
    name: I18n.t(`NetMonitor.levels.${name}`),
    values: barData.map((counts) => counts[index]),
  }));
  const score = { name: I18n.t('NetMonitor.experience'), values: rawData.map(scoreOf) };
  // Bars are scaled by `maxCount`, which is also the top of the left axis, so that both agree:
  // with a maximum of 20, a count of 5 reaches a quarter of the height. The name given to
  // `onFocus` tells the parent which chart was touched.
  return (
    <Chart
      {...size}
      speech={speechOf([score, ...lines], rawData.map(timeOf))}
      data={rawData}
      xOffset={0.5}
      onFocus={(focus, chart) => onFocus('staExperience', focus, chart)}
      renderLabelElement={(point) => <Moment point={point} timezone={timezone} />}
    >
      <XAxis data={rawData} minDistance={40} formatLabel={timeOf} />
      <YAxis data={upTo(maxCount)} minDistance={20} title={titles[0]} />
      <YAxis data={percents} minStep={25} title={titles[1]} position="right" />
      <BarOverlappingChart data={barData} colors={colors} calcYPosition={(count) => count / maxCount} />
      <DataLine data={rawData} color={SCORE_COLOR} calcYPosition={scoreHeight} />
      {focusData ? <FocusLine data={rawData} index={focusData.index} /> : null}
    </Chart>
  );
}

const styles = StyleSheet.create({
  moment: { gap: 2 },
  time: { ...type.note, fontWeight: '600' },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  dot: { width: 8, height: 8, borderRadius: 4 },
});
