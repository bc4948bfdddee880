import { rateLines } from '#/components/chart/rateLines';
import { Card } from '#/components/screen/Card';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { I18n, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { mayWrite } from '#/model/share/isShared';
import { askBandwidth } from './askBandwidth';
import { type DetailWidgetProps, UNREAD } from './DetailWidgetProps';
import { TREND_INTERVAL_MS } from './fillDay';
import { readTraffic, reportingGateway, type Traffic, writeBandwidth } from './readTraffic';
import { keepTrend, Trend } from './Trend';
import { useUplink } from './useUplink';

const MBPS = 'Mbps';
const TRAFFIC = 'traffic';
keepTrend(TRAFFIC);

const chartOf = ({ labels, up, down, limit, isPeak }: Traffic) => {
  const limitLine = {
    name: I18n.t(isPeak ? 'NetCheck.max' : 'NetInfoDetail.bandlineBase'),
    type: 'line',
    data: labels.map(() => limit),
    lineStyle: { color: Colors.warning3, width: 2, type: 'dotted' },
    itemStyle: { color: Colors.warning3 },
  };
  return { timeData: labels, data: [...rateLines(up, down), ...(limit === undefined ? [] : [limitLine])] };
};

/**
 * Shows the Internet traffic of the last day as a chart, and the speed above which the cloud warns. The user can change
 * that limit if he may manage the network.
 */
export function RouterFLow({ network, fromNimbo }: DetailWidgetProps) {
  const t = I18n.t;
  const { cloudFault } = useUplink({ network, fromNimbo });
  const { lnid } = network;
  const key = [TRAFFIC, lnid];
  const gatewaySn = reportingGateway(network)?.sn ?? '';
  const query = useRead([...key, gatewaySn], () => readTraffic(network), TREND_INTERVAL_MS);
  const { data, error } = query;
  const { run, isBusy } = useWrite(
    (sn: string, bandwidth: number) => writeBandwidth(network, sn, bandwidth),
    key,
    () => toast.showCenterTips(t('NetInfoDetail.setBandwidthSus'), 2000),
  );
  if (cloudFault) return null;
  const { sn, bandwidth, isPeak } = (!error && data) || {};
  const mayChange = mayWrite(network) !== false;
  const ask = () => {
    if (sn && !isBusy) askBandwidth({ bandwidth, onConfirm: (newBandwidth) => run(sn, newBandwidth) });
  };
  // If no limit is set (`isPeak`), `bandwidth` is the day's highest speed, and the link offers to set a limit.
  const limitText = isPeak
    ? mayChange && t('NetInfoDetail.setLimit')
    : sn && t('NetInfoDetail.bandwidthAlarm', { rate: withUnit(bandwidth ?? UNREAD, MBPS) });
  return (
    <Card title={t('NetInfoDetail.speedTrend')} more={limitText} onMore={limitText && mayChange ? ask : undefined}>
      <Trend query={query} chartOf={chartOf} unit={MBPS} zone={sn && network.timezone} />
    </Card>
  );
}
