/** How a table's columns are sorted: "top" ascending, "bottom" descending. A column without a mark shows `oldValue`. */
export type SortMap = Record<string, { newValue: '' | 'top' | 'bottom'; oldValue: string }>;

/** For a table of ports. Sorting changes it in place: begin with a copy. */
export const sortMapBase: SortMap = {
  outBits: { newValue: '', oldValue: 'normal' },
  powerUsed: { newValue: '', oldValue: 'normal' },
  inBits: { newValue: '', oldValue: 'normal' },
};

/** Rates come as texts. */
const figureOf = (value: unknown) => {
  const isNumber = typeof value === 'string' && value.trim() && !Number.isNaN(Number(value));
  return (isNumber ? Number(value) : value) as number;
};
const isUnknown = (value: unknown) => value === undefined || value === null || value === '' || value === '--';

/** Unknown values come last in both directions. */
const compare = (a: unknown, b: unknown, sign: number) => {
  if (isUnknown(a) || isUnknown(b)) return Number(isUnknown(a)) - Number(isUnknown(b));
  if (figureOf(a) < figureOf(b)) return -sign;
  return figureOf(a) > figureOf(b) ? sign : 0;
};

/** Sorts the rows by a column: descending first, ascending when it is pressed again. "port" is always ascending. */
export const sortDataByValue = <Row extends object>(
  column: keyof Row & string,
  rows: Row[],
  sortMap: SortMap,
): { portArray: Row[]; sortMap: SortMap } => {
  const entry = column === 'port' ? undefined : sortMap[column];
  const isDescending = !!entry && entry.newValue !== 'bottom';
  for (const otherEntry of Object.values(sortMap)) otherEntry.newValue = '';
  if (entry) entry.newValue = isDescending ? 'bottom' : 'top';
  const sign = isDescending ? -1 : 1;
  return { portArray: [...rows].sort((a, b) => compare(a[column], b[column], sign)), sortMap };
};
