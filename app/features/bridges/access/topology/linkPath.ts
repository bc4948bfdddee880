/** How tall a bend is, and how far it reaches to the side. */
const BEND = 8;

/**
 * From the near end, `from` below the top, to a far end `to` below it: out, up or down at `run` from the left, and straight
 * on to the right edge.
 */
export const linkPath = (from: number, to: number, width: number, run = 12): string => {
  const [start, end] = [Math.round(from), Math.round(to)];
  const distance = Math.abs(end - start);
  if (distance < 2) return `M0 ${start} H${width}`;
  const bend = Math.min(BEND, Math.floor(distance / 2)) * Math.sign(end - start);
  const out = run > 2 * BEND ? `H${run - BEND} ` : '';
  return `M0 ${start} ${out}Q${run} ${start} ${run} ${start + bend} V${end - bend} Q${run} ${end} ${run + BEND} ${end} H${width}`;
};

/** More ends than these would only make a tangle. */
export const MOST_LINKS = 5;
