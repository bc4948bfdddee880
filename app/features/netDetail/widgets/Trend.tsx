import { memo, useMemo } from 'react';
import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';
import { clockNote } from '#/components/device/clockNote';
import { queryClient } from '#/core/useRead';
import { TREND_INTERVAL_MS } from './fillDay';

/** Whoever comes back to the page is shown what was read, as long as the cloud has no new point. */
export const keepTrend = (name: string): void =>
  queryClient.setQueryDefaults([name], {
    staleTime: ({ state }) => (state.status === 'error' ? 0 : TREND_INTERVAL_MS),
  });

const Chart = memo(TrendSeriesChart);

type Props<T> = {
  /** What `useRead` gives. */
  read: { data: T | undefined; error: unknown; isFetching: boolean; refetch: () => unknown };
  /** Stays the same function. */
  chartOf: (data: T) => { timeData: string[]; data: object[] };
  unit: string;
  /** The project's zone, where the times are its own. */
  zone?: string | null;
};

/** The last day of something. A page that shows several is drawn often, they only when they have been read. */
export function Trend<T>({ read: { data, error, isFetching, refetch }, chartOf, unit, zone }: Props<T>) {
  const echartData = useMemo(() => (data && !error ? chartOf(data) : {}), [data, error, chartOf]);
  return (
    <Chart
      echartData={echartData}
      title={unit}
      note={clockNote('project', zone)}
      loading={isFetching}
      loadingError={!!error}
      reloadData={refetch}
    />
  );
}
