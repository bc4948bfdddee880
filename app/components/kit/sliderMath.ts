const ALL_STEPS = Number.MAX_SAFE_INTEGER;
/** By how many steps a key moves a thumb. */
export const keySteps: Record<string, number | undefined> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
  PageUp: 10,
  PageDown: -10,
  End: ALL_STEPS,
  Home: -ALL_STEPS,
};

type Scale = { min: number; max: number; step: number };

const decimals = (step: number) => `${step}`.split('.')[1]?.length ?? 0;

/** Returns the nearest whole step from `min`; `max` counts as one. */
export const snap = (value: number, { min, max, step }: Scale) => {
  if (max <= min) return min;
  const near = Number((min + Math.round((value - min) / step) * step).toFixed(decimals(step) + decimals(min)));
  const stepped = max - value < Math.abs(value - near) ? max : near;
  return Math.min(Math.max(stepped, min), max);
};

/** Returns a value's place between `min` (0) and `max` (1). */
export const share = (value: number, { min, max }: Scale) =>
  max <= min ? 0 : Math.min(Math.max((value - min) / (max - min), 0), 1);

export const markCount = ({ min, max, step }: Scale) => Math.ceil(Math.abs((max - min) / step)) + 1;

/** A rectangle in layout units; its edges count as inside. */
export class HitRect {
  constructor(
    readonly x: number,
    readonly y: number,
    readonly width: number,
    readonly height: number,
  ) {}
  contain = (x: number, y: number) =>
    this.x <= x && x <= this.x + this.width && this.y <= y && y <= this.y + this.height;
}

/** Which of two thumbs a touch moves: the one under it, else the nearer. Undefined while both lie in one place. */
export const thumbAt = (offset: number, thumbs: readonly [number, number], size: number): 0 | 1 | undefined => {
  const [low, high] = thumbs;
  if (low === high) return offset < low - size / 2 ? 0 : offset > low + size / 2 ? 1 : undefined;
  const hits = thumbs.map((middle) => new HitRect(middle - size / 2, 0, size, 0).contain(offset, 0));
  if (hits[0] !== hits[1]) return hits[0] ? 0 : 1;
  return Math.abs(offset - low) <= Math.abs(offset - high) ? 0 : 1;
};

/** The pair after one thumb was moved; it stops at the other. */
export const moved = (pair: readonly [number, number], thumb: 0 | 1, value: number): [number, number] =>
  thumb ? [pair[0], Math.max(value, pair[0])] : [Math.min(value, pair[1]), pair[1]];
