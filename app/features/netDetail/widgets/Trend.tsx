import { memo, useMemo } from 'react';
import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';

const Chart = memo(TrendSeriesChart);

type Props<T> = {
  /** What `useRead` gives. */
  read: { data: T | undefined; error: unknown; isFetching: boolean; refetch: () => unknown };
  /** Stays the same function. */
  chartOf: (data: T) => { timeData: string[]; data: object[] };
  unit: string;
};

/** The last day of something. A page that shows several is drawn often, they only when they have been read. */
export function Trend<T>({ read: { data, error, isFetching, refetch }, chartOf, unit }: Props<T>) {
  const echartData = useMemo(() => (data && !error ? chartOf(data) : {}), [data, error, chartOf]);
  return (
    <Chart echartData={echartData} title={unit} loading={isFetching} loadingError={!!error} reloadData={refetch} />
  );
}
