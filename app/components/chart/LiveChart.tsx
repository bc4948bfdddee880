import { useWindowDimensions } from 'react-native';
import { Card } from '../screen/Card';
import { Echarts } from './Echarts';
import { speechOf } from './figures';

/** Times as "HH:mm:ss", and what was measured then. */
export type Series<Value = number> = { times: string[]; values: Value[] };

type Props = {
  title: string;
  name: string;
  /** Null leaves a gap. */
  series: Series<number | null>;
  min?: number;
  /** The height of everything else in the window, in points. Two charts share the rest. */
  restHeight?: number;
};

/**
 * Shows a card with a line chart of what the phone measures while the user walks about. Two such cards share the
 * window's height, less `restHeight` points for the rest of the page.
 */
export function LiveChart({ title, name, series: { times, values }, min, restHeight = 280 }: Props) {
  const height = Math.max((useWindowDimensions().height - restHeight) / 2, 120);
  // A point between two gaps has no line, so it needs a symbol.
  const showSymbol = values.length < 2 || values.includes(null);
  const option = {
    animation: false,
    grid: { left: 4, right: 12, top: 12, bottom: 4, containLabel: true },
    tooltip: { trigger: 'axis' },
    // Keeps the last time within the card.
    xAxis: {
      type: 'category',
      boundaryGap: false,
      axisLabel: { alignMaxLabel: 'right', hideOverlap: true },
      data: times,
    },
    yAxis: { type: 'value', min, scale: true, splitNumber: 4 },
    series: [{ type: 'line', name, data: values, showSymbol, showAllSymbol: true, lineStyle: { width: 2 } }],
  };
  return (
    <Card title={title}>
      <Echarts height={height} option={option} speech={speechOf([{ name: title, values }], times)} />
    </Card>
  );
}
