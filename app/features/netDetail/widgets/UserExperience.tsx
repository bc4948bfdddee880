import { Card } from '#/components/screen/Card';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { DetailWidgetProps } from './DetailWidgetProps';
import { TREND_INTERVAL_MS } from './fillDay';
import { type Experience, readExperience } from './readExperience';
import { keepTrend, Trend } from './Trend';
import { useUplink } from './useUplink';

const EXPERIENCE = 'experience';
keepTrend(EXPERIENCE);

const bar = (name: string, color: string, data: number[]) => ({
  type: 'bar',
  name,
  stack: I18n.t('NetInfoDetail.stream'),
  data,
  barWidth: 3,
  itemStyle: { color },
});

const chartOf = ({ labels, best, good, bad }: Experience) => ({
  timeData: labels,
  data: [
    bar(I18n.t('NetInfoDetail.highQuality'), Colors.success5, best),
    bar(I18n.t('NetInfoDetail.good'), Colors.primary5, good),
    bar(I18n.t('NetInfoDetail.block'), Colors.warning3, bad),
  ],
});

/** How the network served its clients over the last day. */
export function UserExperience({ network, fromNimbo }: DetailWidgetProps) {
  const { cloudFault } = useUplink({ network, fromNimbo });
  const query = useRead([EXPERIENCE, network.lnid], () => readExperience(network), TREND_INTERVAL_MS);
  if (cloudFault) return null;
  return (
    <Card title={I18n.t('NetInfoDetail.userExpTrend')}>
      <Trend query={query} chartOf={chartOf} unit={I18n.t('NetInfoDetail.stream')} isCount zone={network.timezone} />
    </Card>
  );
}
