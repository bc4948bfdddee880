/** "full": on its own page; "small": in a list. */
export type PosterSize = 'full' | 'small';

export type Template = 'simple' | 'cartoon';

/** All sizes are in points. `above`: the space above a part. */
export type Sizes = {
  width: number;
  /** The frame in the poster's own colour. */
  margin: number;
  title: { above: number };
  /** The square around the code. */
  frame: number;
  code: number;
  /** The symbol in the middle of the code. */
  badge: { size: number; glyph: number };
  logo: { width: number; height: number; above: number };
  slogan: { above: number; text: number };
  /** The picture behind the code, and the code's place in it. */
  art?: { width: number; height: number; above: number; right: number; bottom: number };
  /** The space above the frame, if there is no picture behind it. */
  above: number;
};

export const heightOf = (width: number) => (742 * width) / 557;

const halved = <T extends object>(sizes: T): T =>
  Object.fromEntries(
    Object.entries(sizes).map(([name, value]) => [name, typeof value === 'number' ? value / 2 : halved(value)]),
  ) as T;

const simple: Sizes = {
  width: 300,
  margin: 0,
  title: { above: 40 },
  above: 40,
  frame: 180,
  code: 175,
  badge: { size: 30, glyph: 20 },
  logo: { width: 115, height: 20, above: 40 },
  slogan: { above: 10, text: 14 },
};

const cartoon: Sizes = {
  width: 300,
  margin: 8,
  title: { above: 20 },
  above: 0,
  art: { width: 230, height: 216, above: 20, right: 23, bottom: 30 },
  frame: 101,
  code: 98,
  badge: { size: 20, glyph: 14 },
  logo: { width: 115, height: 20, above: 20 },
  slogan: { above: 10, text: 14 },
};

export const posterSizes: Record<Template, Record<PosterSize, Sizes>> = {
  simple: {
    full: simple,
    small: { ...halved(simple), code: 85, logo: { ...simple.logo, above: 10 } },
  },
  cartoon: {
    full: cartoon,
    small: { ...halved(cartoon), badge: { size: 20, glyph: 7 } },
  },
};
