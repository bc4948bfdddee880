import { I18n, withUnit } from '#/core/text/I18n';
import { labelled, listed, sentences } from '#/core/text/phrases';
import type { ChartOption } from './chartPage';

/** What was measured of one thing, moment by moment. */
export type Line = { name: string; values: unknown[] };

/** What a chart says to those who don't see it: one sentence, and each of its moments. */
export type Speech = { text: string; moments: string[] };

/** Undefined for a gap. The chart library takes a value alone or in a record, also as text. */
const numberOf = (given: unknown): number | undefined => {
  const value = given !== null && typeof given === 'object' && 'value' in given ? given.value : given;
  const number = typeof value === 'string' ? Number.parseFloat(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
};

const named = (name: string, text: string) => (name ? labelled(name, text) : text);

/** The latest and the highest value of each line. */
export const speechOf = (lines: Line[], times: (string | number)[], unit = ''): Speech => {
  const textOf = (value: number) => withUnit(Math.round(value * 100) / 100, unit).trim();
  const read = lines.map(({ name, values }) => ({ name, values: values.map(numberOf) }));
  const overview = read.map(({ name, values }) => {
    const known = values.filter((value) => value !== undefined);
    const latest = known.at(-1);
    if (latest === undefined) return '';
    const highest = Math.max(...known);
    // A limit stays as it is.
    if (highest === Math.min(...known)) return `${named(name, textOf(highest))}.`;
    return named(name, I18n.t('components.chartFigures', { latest: textOf(latest), highest: textOf(highest) }));
  });
  const moments = times.map((time, at) => {
    const parts = read.map(({ name, values }) => {
      const value = values[at];
      return value === undefined ? '' : named(name, textOf(value));
    });
    return listed([time, ...parts].filter((part) => part !== ''));
  });
  return { text: sentences(...overview), moments };
};

type Axis = { type?: string; data?: (string | number)[]; name?: string; show?: boolean };
type Described = { xAxis?: Axis; yAxis?: Axis; series?: { name?: string; data?: unknown[] }[] };

/** The same for a chart in the library's format, if it shows how something changed. `unit`: where more stands at the axis. */
export const speechOfOption = (option: ChartOption, unit?: string): Speech | undefined => {
  const { xAxis, yAxis, series } = option as Described;
  if (xAxis?.type !== 'category' || !Array.isArray(series)) return undefined;
  const lines = series.map(({ name = '', data = [] }) => ({ name, values: data }));
  return speechOf(lines, (xAxis.show !== false && xAxis.data) || [], unit ?? yAxis?.name);
};
