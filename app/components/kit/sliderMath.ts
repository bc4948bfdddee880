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

export type Scale = { min: number; max: number; step: number };

const decimals = (step: number) => `${step}`.split('.')[1]?.length ?? 0;

/** Returns the nearest whole step from `min`; `max` counts as one. */
export const snap = (value: number, { min, max, step }: Scale) => {
  if (max <= min) return min;
  const steps = Math.round((value - min) / step);
  // Sums such as 0.1 + 0.2 are slightly off.
  const nearestStep = Number((min + steps * step).toFixed(decimals(step) + decimals(min)));
  const isMaxNearer = max - value < Math.abs(value - nearestStep);
  return isMaxNearer ? max : Math.min(Math.max(nearestStep, min), max);
};

/** Returns a value's place between `min` (0) and `max` (1). */
export const share = (value: number, { min, max }: Scale) =>
  max <= min ? 0 : Math.min(Math.max((value - min) / (max - min), 0), 1);

export const markCount = ({ min, max, step }: Scale) => Math.ceil(Math.abs((max - min) / step)) + 1;

/** How values lie along a track of some length. On an upright one the greater value is higher. */
export const trackOf = (length: number, thumbSize: number, scale: Scale, isUpright = false) => {
  const travel = Math.max(length - thumbSize, 0);
  return {
    /** Returns where the middle of a thumb with this value lies. */
    offsetOf: (value: number) => {
      const part = share(value, scale);
      return thumbSize / 2 + travel * (isUpright ? 1 - part : part);
    },
    valueAt: (offset: number) => {
      const part = travel ? (offset - thumbSize / 2) / travel : 0;
      return scale.min + (isUpright ? 1 - part : part) * (scale.max - scale.min);
    },
  };
};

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

/**
 * Returns which of two thumbs a touch moves: the one under it, else the nearer. Undefined while both lie in one place.
 */
export const thumbAt = (offset: number, thumbs: readonly [number, number], size: number): 0 | 1 | undefined => {
  const [low, high] = thumbs;
  if (low === high) {
    if (offset < low - size / 2) return 0;
    return offset > low + size / 2 ? 1 : undefined;
  }
  const hits = thumbs.map((middle) => new HitRect(middle - size / 2, 0, size, 0).contain(offset, 0));
  if (hits[0] !== hits[1]) return hits[0] ? 0 : 1;
  return Math.abs(offset - low) <= Math.abs(offset - high) ? 0 : 1;
};

/** Returns the pair after one thumb was moved; it stops at the other. */
export const moveThumb = (pair: readonly [number, number], thumb: 0 | 1, value: number): [number, number] =>
  thumb ? [pair[0], Math.max(value, pair[0])] : [Math.min(value, pair[1]), pair[1]];
