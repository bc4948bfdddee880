import { memo } from 'react';
import { Echarts } from '#/components/chart/Echarts';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import { platformName } from '#/platform/phone';
import type { AverageRecord } from './bandSteering';
import { dayLabel } from './dayLabel';

export const VISIBLE_DAYS = 7;
const SLIDER_ROOM = 30;

const isIos = platformName === 'ios';
/** Every other figure stands higher: in one line they don't fit on a narrow phone. */
const higherLabel = { distance: 18 };

/** Scrolls the chart. On iPhones the user drags the chart itself. */
const slider = { type: 'slider', height: 16, bottom: 4, showDetail: false, brushSelect: false };

/**
 * Returns a line chart of the share of clients on 5 GHz. Each day has a point, which is the average of seven days. It
 * shows a week at a time; the user scrolls to the other days.
 */
export const trendOption = (records: AverageRecord[]) => ({
  grid: { left: 8, right: 24, top: 32, bottom: isIos ? 0 : SLIDER_ROOM, containLabel: true },
  xAxis: {
    type: 'category',
    boundaryGap: false,
    data: records.map(({ create_time }) => dayLabel(create_time)),
    splitLine: { show: true, lineStyle: { type: 'dashed' } },
  },
  yAxis: { type: 'value', min: 0, max: 100, splitLine: { show: false }, axisLabel: { fontSize: 12, margin: 22 } },
  series: [
    {
      type: 'line',
      name: I18n.t('fiveGfirst.averageRateTrend'),
      smooth: true,
      color: Colors.primary5,
      label: { show: true, position: 'top', fontSize: 10 },
      data: records.map(({ online_rate_7_day }, index) => {
        const value = (100 * online_rate_7_day).toFixed(2);
        return { value, label: { formatter: withUnit(value, '%'), ...(index % 2 ? higherLabel : {}) } };
      }),
    },
  ],
  dataZoom:
    records.length > VISIBLE_DAYS
      ? [{ ...(isIos ? { type: 'inside' } : slider), startValue: 0, endValue: VISIBLE_DAYS - 1, zoomLock: true }]
      : [],
});

/** Redrawn only for new records, because that scrolls the chart back to its first days. */
export const RateTrend = memo(({ records }: { records: AverageRecord[] }) => (
  <Echarts height={200} option={trendOption(records)} />
));
