/*
 * Draws one cell of the network map as a single SVG, in layers: lines first, discs over them, then
 * icons and names. Lines are merged into one path for good and one for bad, and discs into one
 * path per tone, which keeps the number of SVG elements low. Far out, the discs take the strong
 * colour and the icons and names are left out.
 */
import { memo } from 'react';
import Svg, { Path, Text } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { CHART_FONT } from '../chart/axisStyle';
import { outlineOf } from '../icon/Iconfont';
import { type Tone, tones } from '../theme';
import { onTwoLines, shorten } from './deviceNames';
import { type Cell, OVERLAP } from './mapCells';
import type { Placed, Stroke } from './mapLayout';

/**
 * Radius of a disc close up.
 */
const DISC = 20;
/**
 * How far the centre of a disc lies below the y of its device.
 */
const MIDDLE = 24;

/** A folded branch also speaks for the devices below it. */
const toneOf = ({ node: { online, count }, open }: Placed): Tone => {
  // Being offline outweighs the count of the devices below.
  if (!online) return 'danger';
  // Folded with 3 of 5 online it warns; once open it is primary, as its children show their own
  // state.
  return !open && count.online < count.all ? 'warning' : 'primary';
};

/**
 * Two half circles, since an arc that ends where it starts draws nothing. The leading M lets many
 * circles be joined in one path.
 */
const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0`;

const strokePath = ({ x, y, length, upright }: Stroke) => `M${x} ${y}${upright ? 'v' : 'h'}${length}`;

/** How many letters stand side by side under a device. */
const ROOM = 12;

const text = { textAnchor: 'middle', fontFamily: CHART_FONT } as const;

const Device = ({ placed }: { placed: Placed }) => {
  const { node, x, y, open } = placed;
  const tone = toneOf(placed);
  const isBranch = node.children.length > 0;
  // A branch gets one line, because its count, at y + 72, takes the place of a second one at y +
  // 71.
  const name = isBranch ? [shorten(node.name, ROOM)] : onTwoLines(node.name, ROOM);
  return (
    <>
      <Path d={outlineOf(node.icon)} fill={tones[tone].text} transform={`translate(${x - 12} ${y + MIDDLE - 12})`} />
      {name.map((line, at) => (
        <Text
          {...text}
          key={line}
          x={x}
          y={y + 58 + 13 * at}
          fontSize={12}
          fontWeight={isBranch ? '600' : '400'}
          fill={Colors.text1}
        >
          {line}
        </Text>
      ))}
      {isBranch && !open ? (
        <Text {...text} x={x} y={y + 72} fontSize={11} fill={tones[tone].text}>
          {`${node.count.online}/${node.count.all} ＋`}
        </Text>
      ) : null}
    </>
  );
};

type Props = { cell: Cell; far: boolean };

/**
 * Joins the shapes of all devices with the same tone into one path; a tone without devices gets no
 * entry.
 */
const byTone = (nodes: Placed[], draw: (placed: Placed) => string) => {
  const paths: Partial<Record<Tone, string>> = {};
  for (const placed of nodes) {
    const tone = toneOf(placed);
    paths[tone] = (paths[tone] ?? '') + draw(placed);
  }
  return Object.entries(paths) as [Tone, string][];
};

/** One square of the map. Far out a device is a dot in the colour of its state. */
export const MapCell = memo(({ cell, far }: Props) => {
  const { rect, nodes, strokes } = cell;
  // Far out the SVG is laid out at half size and scaled up by 2: it covers the same area with a
  // quarter of the pixels.
  const scale = far ? 0.5 : 1;
  // The side comes from the width alone, so a cell has to be square.
  const [x, y, side] = [rect.x - OVERLAP, rect.y - OVERLAP, rect.width + 2 * OVERLAP];
  const size = side * scale;
  return (
    <Svg
      width={size}
      height={size}
      viewBox={`${x} ${y} ${side} ${side}`}
      pointerEvents="none"
      style={{ position: 'absolute', left: x, top: y, transformOrigin: '0 0', transform: [{ scale: 1 / scale }] }}
    >
      {[false, true].map((bad) => (
        <Path
          key={`${bad}`}
          d={strokes
            .filter((stroke) => !!stroke.bad === bad)
            .map(strokePath)
            .join('')}
          stroke={bad ? Colors.danger5 : Colors.line1}
          strokeWidth={far ? 4 : 1.5}
          strokeLinecap="square"
        />
      ))}
      {byTone(nodes, (placed) => circle(placed.x, placed.y + MIDDLE, far ? 26 : DISC)).map(([tone, d]) => (
        <Path key={tone} d={d} fill={far ? tones[tone].text : tones[tone].ground} />
      ))}
      {far ? null : nodes.map((placed) => <Device key={placed.node.id} placed={placed} />)}
    </Svg>
  );
});
