import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';
import { Card } from '#/components/screen/Card';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { FlowSample } from '#/services/switch/cloud/ports';
import { cameraKey } from './asking';
import { type CameraInUse, readTrend } from './cameraPort';

const series = (samples: FlowSample[], name: string, color: string, rate: 'upRate' | 'downRate') => ({
  name: I18n.t(name),
  type: 'line',
  smooth: true,
  connectNulls: true,
  areaStyle: { opacity: 0.12 },
  itemStyle: { color },
  data: samples.map((sample) => (sample[rate] ?? 0).toFixed(2)),
});

/** What the camera has sent and received during the last hours. */
export function CameraTrend({ camera }: { camera: CameraInUse }) {
  const { network, sn, port } = camera;
  const read = useRead([...cameraKey(network), 'trend', sn, port], async () => ({ samples: await readTrend(camera) }));
  const samples = read.data?.samples ?? [];
  return (
    <Card title={I18n.t('ipc.ipcRateTrendChart')}>
      <TrendSeriesChart
        title="Mbps"
        loading={read.isPending}
        loadingError={!!read.error}
        reloadData={read.refetch}
        echartData={
          samples.length
            ? {
                timeData: samples.map(({ gatherTime }) => formatDateTime(gatherTime, 'hh:mm')),
                data: [
                  series(samples, 'common.up', Colors.primary5, 'downRate'),
                  series(samples, 'common.down', Colors.success5, 'upRate'),
                ],
              }
            : {}
        }
      />
    </Card>
  );
}
