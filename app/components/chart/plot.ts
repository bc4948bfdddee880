/** The space for the axes around the plot. */
export const margins = { left: 45, right: 30, top: 30, bottom: 30 } as const;

export const plotSize = (width: number, height: number) => ({
  width: width - margins.left - margins.right,
  height: height - margins.top - margins.bottom,
});

/** What `Chart` passes to its axes and series. */
export type Plot = { width?: number; height?: number; xOffset?: number };

/** Maps a value to a share of the plot's height, from 0 at the base line to 1 at the top. */
export type CalcY<V = number> = (value: V) => number;

/** The width of one of `count` equal slots. */
export const slotWidth = (width: number, count: number) => (count ? width / count : width);

/** The item nearest to a touch at `x` on the drawing surface. */
export const touchedIndex = (x: number, surfaceWidth: number, count: number) => {
  const step = slotWidth(plotSize(surfaceWidth, 0).width, count);
  return Math.min(Math.max(Math.floor((x - margins.left) / step + 0.5), 0), count - 1);
};

export type LabelChoice<L> = {
  data?: L[];
  formatLabel?: (label: L, position: number) => string | number;
  /** How many labels there are from one drawn label to the next. */
  minStep?: number;
  /** The least distance between labels. */
  minDistance?: number;
};

/** Returns the labels that an axis has room for, with their index among all. */
export const thinLabels = <L>({ data = [], formatLabel, minStep, minDistance }: LabelChoice<L>, step: number) => {
  const interval = minStep || (minDistance ? Math.ceil(minDistance / step) : 1);
  return data
    .map((label, index) => ({ label, index }))
    .filter(({ index }) => index % interval === 0)
    .map(({ label, index }, position) => ({ index, text: formatLabel ? formatLabel(label, position) : `${label}` }));
};

/** Returns the segments of a stacked bar, from the bottom up. */
export const stackSegments = (values: (number | string)[], calcYPosition: CalcY, height: number) => {
  let sum = 0;
  let floor = -calcYPosition(0) * height;
  return values.map((value) => {
    sum += Number(value);
    const top = -calcYPosition(sum) * height;
    const segment = { y: Math.min(top, floor), height: Math.abs(floor - top) };
    floor = top;
    return segment;
  });
};

export const linePoints = <V>(data: V[], calcYPosition: CalcY<V>, { width = 0, height = 0, xOffset = 0 }: Plot) => {
  const step = slotWidth(width, data.length);
  return data.map((item, index) => ({ x: step * (index + xOffset), y: -calcYPosition(item) * height }));
};
