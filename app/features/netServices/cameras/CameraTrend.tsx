import { rateLines } from '#/components/chart/rateLines';
import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';
import { Card } from '#/components/screen/Card';
import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { FlowSample } from '#/services/switch/cloud/ports';
import { type CameraInUse, readTrend } from './cameraPort';
import { cameraKey } from './cameras';

/** Returns a chart's lines. The rates are the port's: what it receives, the camera sends. */
const linesOf = (samples: FlowSample[]) =>
  rateLines(
    samples.map(({ downRate }) => downRate),
    samples.map(({ upRate }) => upRate),
  );

/** Shows a chart of what a camera has sent and received during the last hours. */
export function CameraTrend({ camera }: { camera: CameraInUse }) {
  const { network, sn, port } = camera;
  const query = useRead([...cameraKey(network), 'trend', sn, port], async () => ({ samples: await readTrend(camera) }));
  const samples = query.data?.samples ?? [];
  return (
    <Card title={I18n.t('ipc.ipcRateTrendChart')}>
      <TrendSeriesChart
        title="Mbps"
        loading={query.isPending}
        loadingError={!!query.error}
        reloadData={query.refetch}
        echartData={
          samples.length
            ? {
                timeData: samples.map(({ gatherTime }) => formatDateTime(gatherTime, 'hh:mm')),
                data: linesOf(samples),
              }
            : {}
        }
      />
    </Card>
  );
}
