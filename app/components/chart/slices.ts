/** Radii of a ring: its hole and its edge. */
type Ring = { inner: number; outer: number };

const INSET = 0.00001;

const radians = (turns: number) => 2 * Math.PI * turns;

/** Angles run counter-clockwise from the left; a quarter turn back is the top. */
const pointAt = (angle: number, radius: number) => ({ x: -radius * Math.cos(angle), y: radius * Math.sin(angle) });

/** Returns each value's share of the whole and where its slice begins, in turns. The first begins at the top. */
export const sharesOf = (values: number[]) => {
  const sum = values.reduce((all, value) => all + value, 0);
  let start = -0.25;
  return values.map((value) => {
    const share = sum ? value / sum : 1 / values.length;
    const slice = { start, share };
    start += share;
    return slice;
  });
};

type Slice = ReturnType<typeof sharesOf>[number];

/** Returns the outline of a slice as an SVG path. */
export const slicePath = ({ start, share }: Slice, { inner, outer }: Ring) => {
  const startAngle = radians(start) + INSET;
  const endAngle = radians(start + share) - INSET;
  const isLarge = share > 0.5 ? 1 : 0;
  const pointOn = (angle: number, radius: number) => {
    const { x, y } = pointAt(angle, radius);
    return `${x} ${y}`;
  };
  return [
    `M${pointOn(startAngle, outer)}`,
    `A${outer} ${outer} 0 ${isLarge} 0 ${pointOn(endAngle, outer)}`,
    `L${pointOn(endAngle, inner)}`,
    `A${inner} ${inner} 0 ${isLarge} 1 ${pointOn(startAngle, inner)}`,
    'Z',
  ].join(' ');
};

/** The middle of a slice, measured from the corner of a surface whose middle is `centre`. */
export const sliceAnchor = ({ start, share }: Slice, { inner, outer }: Ring, centre: number) => {
  const { x, y } = pointAt(radians(start + share / 2), (inner + outer) / 2);
  return { x: x + centre, y: y + centre };
};

const TOUCH_MARGIN = 8;

/** Returns the index of the slice at a point, measured from the ring's middle, or -1. */
export const sliceAt = (slices: Slice[], { inner, outer }: Ring, x: number, y: number) => {
  const distance = Math.hypot(x, y);
  if (distance < inner - TOUCH_MARGIN || distance > outer + TOUCH_MARGIN) return -1;
  const turned = (Math.atan2(y, -x) / radians(1) + 1.25) % 1;
  return slices.findIndex(({ start, share }) => turned >= start + 0.25 && turned < start + 0.25 + share);
};
