import { ApplyHeaderStatus } from '#/components/scene/ApplyHeaderStatus';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { linesKey, readLines } from '../internetLines';
import { AlarmPlan } from './AlarmPlan';
import { ChosenLine } from './ChosenLine';
import { FlowChartComponents } from './FlowChartComponents';
import { periodsFor } from './periodsFor';

/**
 * Shows the traffic of all Internet lines together and of a line that the user chooses, and how full a line has to be
 * until the cloud warns him.
 */
export default function BindWidthMonitorIndex({ network, fromNimbo }: SceneCardProps) {
  const t = I18n.t;
  const query = useRead(linesKey(network), () => readLines(network));
  return (
    <>
      <Reading query={query} loading={<Skeleton kind="block" />} failure={t('sceneApply.linesNotRead')}>
        {({ lines, totalMbps }) => (
          <>
            <ApplyHeaderStatus
              applyStatusData={[
                { txt: t('bandWidthMonitor.bandWidthNum'), value: lines.length, unit: t('common.tiao') },
                { txt: t('bandWidthMonitor.totalBandWidth'), value: totalMbps, unit: 'Mbps' },
              ]}
            />
            <FlowChartComponents
              charTitle={t('bandWidthMonitor.globalNetworkRatetrend')}
              conditionType={periodsFor('hour', 'day')}
              selectConditionType="hour"
              network={network}
              title="Mbps"
            />
            {lines.length ? <ChosenLine network={network} lines={lines} /> : null}
          </>
        )}
      </Reading>
      <AlarmPlan network={network} fromNimbo={fromNimbo} />
    </>
  );
}
