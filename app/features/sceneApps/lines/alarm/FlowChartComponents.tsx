import { useMemo, useState } from 'react';
import { rateLines } from '#/components/chart/rateLines';
import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';
import { Card } from '#/components/screen/Card';
import { Segments } from '#/components/screen/Segments';
import { useRead } from '#/core/useRead';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WanLine } from '#/services/cloud/monitor';
import { type LineTraffic, type Period, readLineTraffic } from './lineTraffic';

type Props = {
  charTitle: string;
  /** The periods to choose from. */
  conditionType: { name: string; val: Period }[];
  /** The period that is shown first. */
  selectConditionType: Period;
  network: NetworkRecord;
  /** Without a line: the whole network. */
  selectWanInfo?: Pick<WanLine, 'alias'>;
  /** The unit. */
  title: string;
};

const chartOf = ({ labels, up, down }: LineTraffic) =>
  labels.length ? { timeData: labels, data: rateLines(up, down) } : {};

/** Draws the traffic of an Internet line, or of the whole network, over a period that the user chooses. */
export function FlowChartComponents(props: Props) {
  const { charTitle, conditionType, selectConditionType, network, selectWanInfo, title } = props;
  const [period, setPeriod] = useState(selectConditionType);
  const lineAlias = selectWanInfo?.alias;
  const key = ['lineTraffic', network.lnid, gatewaySnOf(network), lineAlias ?? '', period];
  const { data, error, isFetching, refetch } = useRead(key, () => readLineTraffic(network, period, lineAlias));
  const echartData = useMemo(() => (data && !error ? chartOf(data) : {}), [data, error]);
  return (
    <Card title={charTitle}>
      <Segments
        options={conditionType.map(({ name, val }) => ({ label: name, value: val }))}
        value={period}
        onChange={setPeriod}
      />
      <TrendSeriesChart
        echartData={echartData}
        title={title}
        loading={isFetching}
        loadingError={!!error}
        reloadData={refetch}
      />
    </Card>
  );
}
