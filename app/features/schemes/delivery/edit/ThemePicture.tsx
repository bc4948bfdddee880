import Svg, { Line, Rect } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';

const counts = [12, 38, 64];
const lines = [116, 123];

/** A preview of the report's first page. */
export const ThemePicture = () => (
  <Svg width={96} height={136} viewBox="0 0 96 136" aria-hidden>
    <Rect width={96} height={136} fill={Colors.bg3} />
    <Rect width={96} height={68} fill={Colors.primary5} />
    <Rect x={12} y={10} width={26} height={12} rx={2} fill={Colors.bg3} />
    <Rect x={12} y={36} width={60} height={7} rx={2} fill={Colors.bg3} />
    <Rect x={12} y={50} width={36} height={4} rx={2} fill={Colors.bg3} opacity={0.6} />
    {counts.map((x) => (
      <Rect key={x} x={x} y={80} width={20} height={20} rx={3} fill={Colors.primary1} />
    ))}
    {lines.map((y) => (
      <Line key={y} x1={12} x2={84} y1={y} y2={y} stroke={Colors.line2} strokeWidth={3} />
    ))}
  </Svg>
);
