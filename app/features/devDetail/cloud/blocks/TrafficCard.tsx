import { useMemo } from 'react';
import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';
import { Card } from '#/components/screen/Card';
import { Colors } from '#/core/constants/Colors';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { TrafficSample } from './readDeviceTraffic';

const line = (key: string, color: string, data: number[]) => ({
  name: I18n.t(key),
  type: 'line',
  smooth: true,
  areaStyle: { opacity: 0.12 },
  itemStyle: { color },
  data,
});

type Props = {
  title: string;
  readKey: (string | number)[];
  read: () => Promise<TrafficSample[]>;
  timezone?: string | null;
};

/** What was sent and received during the last day. */
export function TrafficCard({ title, readKey, read, timezone }: Props) {
  const { data, error, isPending, refetch } = useRead(readKey, read);
  const chart = useMemo(
    () =>
      data?.length
        ? {
            timeData: data.map(({ gatherTime }) => formatTimezoneTime(gatherTime, timezone).time),
            data: [
              line(
                'common.up',
                Colors.primary5,
                data.map(({ upRate }) => upRate),
              ),
              line(
                'common.down',
                Colors.success5,
                data.map(({ downRate }) => downRate),
              ),
            ],
          }
        : {},
    [data, timezone],
  );
  return (
    <Card title={title}>
      <TrendSeriesChart
        echartData={chart}
        title="Mbit/s"
        loading={isPending}
        loadingError={!!error}
        reloadData={() => void refetch()}
      />
    </Card>
  );
}
