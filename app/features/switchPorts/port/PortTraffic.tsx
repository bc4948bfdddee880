import { rateLines } from '#/components/chart/rateLines';
import { TrendSeriesChart } from '#/components/chart/TrendSeriesChart';
import { clockNote } from '#/components/device/clockNote';
import { Card } from '#/components/screen/Card';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { ShownPort } from '#/model/switch/panelRows';
import { callInTenant } from '#/services/cloud/tenants';
import { type FlowSample, getFlowShow } from '#/services/switch/cloud/ports';
import type { SwitchInUse } from './shownPort';

/** 4.8 hours. */
const SPAN_MS = 17280000;

type Props = {
  device: SwitchInUse;
  port: ShownPort;
  /** Samples that are shown until the traffic is read. */
  knownSamples?: FlowSample[];
};

/**
 * Shows a chart of what the port has sent (upload) and received (download) during the last hours. What the cloud calls
 * upload is sent by the device on the port, and so received by the port. Only at the uplink, the port itself sends it.
 */
export function PortTraffic({ device: { network, item }, port: { alias, uplink }, knownSamples = [] }: Props) {
  const group = item.groupId || network.nimboGroupId || '';
  const query = useRead(['portTraffic', item.serialNumber, alias], () => {
    const end = Date.now();
    const span = { start: end - SPAN_MS, end, interfaceShort: alias };
    return callInTenant(network, () => getFlowShow(item.serialNumber, group, span));
  });
  const samples = query.data?.data ?? knownSamples;
  const upRates = samples.map(({ upRate }) => upRate);
  const downRates = samples.map(({ downRate }) => downRate);
  return (
    <Card title={I18n.t('switch.portTraffic')} more={clockNote('project', network.timezone)}>
      <TrendSeriesChart
        title="Mbps"
        loading={query.isPending}
        loadingError={!!query.error}
        reloadData={query.refetch}
        echartData={
          samples.length
            ? {
                timeData: samples.map(({ gatherTime }) => formatTimezoneTime(gatherTime, network.timezone).time),
                data: uplink ? rateLines(upRates, downRates) : rateLines(downRates, upRates),
              }
            : {}
        }
      />
    </Card>
  );
}
