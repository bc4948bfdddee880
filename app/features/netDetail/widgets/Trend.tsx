import { memo, useMemo } from 'react';
import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';
import { clockNote } from '#/components/device/clockNote';
import { queryClient } from '#/core/useRead';
import { TREND_INTERVAL_MS } from './fillDay';

/** Keeps what was read until the cloud has a new point. */
export const keepTrend = (name: string): void =>
  queryClient.setQueryDefaults([name], {
    staleTime: ({ state }) => (state.status === 'error' ? 0 : TREND_INTERVAL_MS),
  });

const Chart = memo(TrendSeriesChart);

type Props<T> = {
  /** What `useRead` returns. */
  query: { data: T | undefined; error: unknown; isFetching: boolean; refetch: () => unknown };
  /** Has to stay the same function. */
  chartOf: (data: T) => { timeData: string[]; data: object[] };
  unit: string;
  /** The figures count things. */
  isCount?: boolean;
  /** The project's zone, if the times are in it. */
  zone?: string | null;
};

/** A chart of the last day. It is drawn again only after a read, although its page is drawn often. */
export function Trend<T>({ query: { data, error, isFetching, refetch }, chartOf, unit, isCount, zone }: Props<T>) {
  const echartData = useMemo(() => (data && !error ? chartOf(data) : {}), [data, error, chartOf]);
  return (
    <Chart
      echartData={echartData}
      title={unit}
      isCount={isCount}
      note={clockNote('project', zone)}
      loading={isFetching}
      loadingError={!!error}
      reloadData={refetch}
    />
  );
}
