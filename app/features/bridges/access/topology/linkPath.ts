const BEND_SIZE = 8;

/**
 * Returns the SVG path of a line from the left edge to the right one. `from` and `to` are its distances from the top,
 * `run` is where it turns up or down.
 */
export const linkPath = (from: number, to: number, width: number, run = 12): string => {
  const [start, end] = [Math.round(from), Math.round(to)];
  const distance = Math.abs(end - start);
  if (distance < 2) return `M0 ${start} H${width}`;
  const bend = Math.min(BEND_SIZE, Math.floor(distance / 2)) * Math.sign(end - start);
  const out = run > 2 * BEND_SIZE ? `H${run - BEND_SIZE} ` : '';
  return `M0 ${start} ${out}Q${run} ${start} ${run} ${start + bend} V${end - bend} Q${run} ${end} ${run + BEND_SIZE} ${end} H${width}`;
};

export const MAX_DRAWN_LINKS = 5;
