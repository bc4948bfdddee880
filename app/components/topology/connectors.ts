export const BLOCK_WIDTH = 64;

const TOP = 1;
const BOTTOM = 21;
const BEND = 13;
const RADIUS = 6;

/** The line from the middle of a row of `count` blocks down to one of them. */
export const connectorPath = (index: number, count: number) => {
  const middle = (count * BLOCK_WIDTH) / 2;
  const x = (index + 0.5) * BLOCK_WIDTH;
  if (x === middle) return `M${middle} ${TOP} L${x} ${BOTTOM}`;
  const side = x < middle ? -1 : 1;
  const radius = Math.min(RADIUS, Math.abs(x - middle));
  const arc = `A${radius} ${radius} 0 0 ${side < 0 ? 1 : 0} ${middle + side * radius} ${TOP + radius}`;
  return `M${middle} ${TOP} ${arc} Q${x} ${BEND} ${x} ${BOTTOM}`;
};

export const CONNECTOR_HEIGHT = BOTTOM;
