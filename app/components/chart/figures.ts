import { I18n, withUnit } from '#/core/text/I18n';
import { labelled, listed, sentences } from '#/core/text/phrases';
import type { ChartOption } from './chartPage';

/** A line of a chart, with a value for each moment. */
export type Line = { name: string; values: unknown[] };

/** What a screen reader says of a chart: a summary, and each of its moments. */
export type Speech = { text: string; moments: string[] };

/** Returns undefined for a gap. The chart library takes numbers and texts, also as `{ value }`. */
const numberOf = (entry: unknown): number | undefined => {
  const value = entry !== null && typeof entry === 'object' && 'value' in entry ? entry.value : entry;
  const number = typeof value === 'string' ? Number.parseFloat(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
};

const addName = (name: string, text: string) => (name ? labelled(name, text) : text);

/**
 * Returns how a screen reader describes a chart: a text with the latest and the highest value of each line, and for
 * each moment a text with the values of all lines.
 */
export const speechOf = (lines: Line[], times: (string | number)[], unit = ''): Speech => {
  const textOf = (value: number) => withUnit(Math.round(value * 100) / 100, unit).trim();
  const numberLines = lines.map(({ name, values }) => ({ name, values: values.map(numberOf) }));

  const summaries = numberLines.map(({ name, values }) => {
    const numbers = values.filter((value) => value !== undefined);
    const latest = numbers.at(-1);
    if (latest === undefined) return '';
    const highest = Math.max(...numbers);
    // A constant line, such as a limit.
    if (highest === Math.min(...numbers)) return `${addName(name, textOf(highest))}.`;
    return addName(name, I18n.t('components.chartFigures', { latest: textOf(latest), highest: textOf(highest) }));
  });

  const moments = times.map((time, index) => {
    const texts = numberLines.map(({ name, values }) => {
      const value = values[index];
      return value === undefined ? '' : addName(name, textOf(value));
    });
    return listed([time, ...texts].filter((text) => text !== ''));
  });
  return { text: sentences(...summaries), moments };
};

type Axis = { type?: string; data?: (string | number)[]; name?: string; show?: boolean };
type Described = { xAxis?: Axis; yAxis?: Axis; series?: { name?: string; data?: unknown[] }[] };

/** The same for a chart in the library's format; undefined if it has no moments. `unit`: by default the axis's name. */
export const speechOfOption = (option: ChartOption, unit?: string): Speech | undefined => {
  const { xAxis, yAxis, series } = option as Described;
  if (xAxis?.type !== 'category' || !Array.isArray(series)) return undefined;
  const lines = series.map(({ name = '', data = [] }) => ({ name, values: data }));
  return speechOf(lines, (xAxis.show !== false && xAxis.data) || [], unit ?? yAxis?.name);
};
