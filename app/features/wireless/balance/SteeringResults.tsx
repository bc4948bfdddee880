/*
 * Shows two cards about the use of 5 GHz: the trend of the average rate, and a table of connection
 * counts for single days. Each card has its own read under its own key, so one can fail or still
 * be loading while the other shows its data. As long as `isReady` is false, neither `Trend` nor
 * `Days` is mounted, so nothing is requested and both cards show the same placeholder as during
 * loading.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { NoData } from '#/components/screen/NoData';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { hairline, space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { bandSteeringKey, type DailyRecord, getPriority5GSevenData, getPriorityHistoryEverage } from './bandSteering';
import { dayAndWeekday } from './dayLabel';
import { RateTrend, VISIBLE_DAYS } from './RateTrend';

const words = (key: string) => I18n.t(`fiveGfirst.${key}`);
const loading = <Skeleton kind="block" bare />;

type Props = { network: NetworkRecord };

function Trend({ network }: Props) {
  const query = useRead(bandSteeringKey(network, 'trend'), () => getPriorityHistoryEverage(network));
  // Records that haven't arrived count as 0, so the hint about sliding appears only once there are
  // more days than fit into the chart: not at exactly `VISIBLE_DAYS`, but from one more.
  const isLong = (query.data?.data?.length ?? 0) > VISIBLE_DAYS;
  return (
    <>
      <Text style={type.note}>
        {words('averageRateExplain')}
        {isLong ? ` (${words('sliderHint')})` : ''}
      </Text>
      <Reading query={query} loading={loading} failure={words('gethistoryFailHint')}>
        {({ data = [] }) => <RateTrend records={data} />}
      </Reading>
    </>
  );
}

/**
 * All cells have `flex: 1`, so the columns of separate lines align without a common grid. The
 * first column is text and the others are right-aligned figures. Only the head goes without the
 * hairline.
 */
const Line = ({ cells, isHead }: { cells: (string | number)[]; isHead?: boolean }) => (
  <View role="row" style={[styles.line, !isHead && hairline]}>
    {cells.map((cell, index) => (
      <Text
        // biome-ignore lint/suspicious/noArrayIndexKey: a column keeps its place
        key={index}
        role={isHead ? 'columnheader' : 'cell'}
        style={[isHead ? styles.head : type.text, styles.cell, index > 0 && styles.figure]}
      >
        {cell}
      </Text>
    ))}
  </View>
);

/**
 * The first heading is empty because the days below it explain themselves.
 */
const DailyTable = ({ records }: { records: DailyRecord[] }) => (
  <View role="table">
    <Line isHead cells={['', words('fiveGconnectTime'), words('countconnectTime')]} />
    {records.map(({ create_time, asso_5G_count, asso_count }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the days have no other name
      <Line key={index} cells={[dayAndWeekday(create_time), asso_5G_count, asso_count]} />
    ))}
  </View>
);

/**
 * A missing list counts as empty, just like one without records, and gives `NoData` instead of a
 * table with nothing but its head.
 */
function Days({ network }: Props) {
  const query = useRead(bandSteeringKey(network, 'days'), () => getPriority5GSevenData(network));
  return (
    <Reading
      query={query}
      loading={loading}
      failure={words('getSevenDataFailHint')}
      isEmpty={({ data }) => !data?.length}
      empty={<NoData />}
    >
      {({ data = [] }) => <DailyTable records={data} />}
    </Reading>
  );
}

/** Shows how many clients use 5 GHz. `isReady`: steering has been switched on. */
export const SteeringResults = ({ network, isReady }: Props & { isReady: boolean }) => (
  <>
    <Card title={words('averageRateTrend')}>{isReady ? <Trend network={network} /> : loading}</Card>
    <Card title={words('singleDayLinkRate')}>{isReady ? <Days network={network} /> : loading}</Card>
  </>
);

/**
 * Digits of equal width keep the figures of a column in line.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', gap: space.s, paddingVertical: 10 },
  cell: { flex: 1 },
  head: { ...type.note, fontWeight: '600' },
  figure: { textAlign: 'right', fontVariant: ['tabular-nums'] },
});
