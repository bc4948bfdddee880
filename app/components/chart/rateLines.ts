import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Rates = (number | null | undefined)[];

/**
 * Returns the chart library's settings for one line of rates, with a colour below it that fades out. The line goes on
 * across rates that weren't measured.
 */
const lineFor = (name: string, color: string, rates: Rates) => ({
  name: I18n.t(`NetInfoDetail.${name}`),
  type: 'line',
  data: rates.map((rate) => (typeof rate === 'number' ? Math.round(rate * 100) / 100 : null)),
  smooth: true,
  connectNulls: true,
  lineStyle: { color, width: 2 },
  itemStyle: { color },
  areaStyle: {
    color: {
      type: 'linear',
      x: 0,
      y: 0,
      x2: 0,
      y2: 1,
      colorStops: [
        { offset: 0, color: `${color}40` },
        { offset: 1, color: `${color}00` },
      ],
    },
  },
});

/** The lines of the upload and download speed. */
export const rateLines = (up: Rates, down: Rates) => [
  lineFor('uploadSpeed', Colors.success5, up),
  lineFor('downloadSpeed', Colors.primary5, down),
];
