import { useMemo } from 'react';
import { rateLines } from '#/components/chart/rateLines';
import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';
import { clockNote } from '#/components/device/clockNote';
import { Card } from '#/components/screen/Card';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { useRead } from '#/core/useRead';
import type { TrafficSample } from './readDeviceTraffic';

type Props = {
  title: string;
  /** The key of the read, for `useRead`. */
  readKey: (string | number)[];
  /** Reads the traffic of the last day. */
  read: () => Promise<TrafficSample[]>;
  timezone?: string | null;
};

/** A card with a chart of what was sent and received during the last day. */
export function TrafficCard({ title, readKey, read, timezone }: Props) {
  const { data, error, isPending, refetch } = useRead(readKey, read);
  const chart = useMemo(
    () =>
      data?.length
        ? {
            timeData: data.map(({ gatherTime }) => formatTimezoneTime(gatherTime, timezone).time),
            data: rateLines(
              data.map(({ upRate }) => upRate),
              data.map(({ downRate }) => downRate),
            ),
          }
        : {},
    [data, timezone],
  );
  return (
    <Card title={title} more={clockNote('project', timezone)}>
      <TrendSeriesChart
        echartData={chart}
        title="Mbps"
        loading={isPending}
        loadingError={!!error}
        reloadData={() => void refetch()}
      />
    </Card>
  );
}
