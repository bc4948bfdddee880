import { StyleSheet, useWindowDimensions } from 'react-native';
import Svg, { Circle, G, Line, Rect } from 'react-native-svg';
import type { IconName } from '#/components/icon/Iconfont';
import { usePageWidth } from '#/components/pageWidth';
import { Glyph } from '#/components/picture/Glyph';
import { GradientRect } from '#/components/picture/GradientRect';
import { Colors } from '#/core/constants/Colors';

const CENTRE = { x: 195, y: 134 };
const around: { icon: IconName; x: number; y: number; size: number }[] = [
  { icon: 'cellphone', x: 85, y: 84, size: 16 },
  { icon: 'monitor', x: 302, y: 78, size: 19 },
  { icon: 'cctv', x: 311, y: 169, size: 15 },
  { icon: 'printer', x: 79, y: 170, size: 14 },
];

/**
 * Draws a network and the devices that it connects, as the background of the login page. Its ground reaches from side
 * to side of the window, also on a tablet, where the page is narrower.
 */
export function LoginPicture() {
  const { width } = useWindowDimensions();
  const left = (usePageWidth() - width) / 2;
  return (
    <Svg
      style={[styles.picture, { left }]}
      width={width}
      height="100%"
      viewBox="0 0 390 260"
      preserveAspectRatio="xMidYMax meet"
      aria-hidden
    >
      <GradientRect x={-4000} y={-200} width={8400} height={460} colors={['#DCE8FE', Colors.bg1]} />
      {[121, 87, 54].map((radius) => (
        <Circle key={radius} cx={CENTRE.x} cy={CENTRE.y} r={radius} fill={Colors.bg3} opacity={0.4} />
      ))}
      {around.map(({ x, y, icon }) => (
        <Line
          key={icon}
          x1={CENTRE.x}
          y1={CENTRE.y}
          x2={x}
          y2={y}
          stroke={Colors.primary5}
          strokeOpacity={0.28}
          strokeWidth={1.5}
          strokeDasharray="1 6"
          strokeLinecap="round"
        />
      ))}
      {around.map(({ x, y, icon, size }) => (
        <G key={icon}>
          <Circle cx={x} cy={y} r={size * 1.15} fill={Colors.bg3} />
          <Glyph name={icon} x={x} y={y} size={size * 1.2} color="#6E93DB" />
        </G>
      ))}
      <Rect x={CENTRE.x - 35} y={CENTRE.y - 35} width={70} height={70} rx={22} fill={Colors.primary5} />
      <Glyph name="access-point" x={CENTRE.x} y={CENTRE.y} size={42} color={Colors.bg3} />
    </Svg>
  );
}

const styles = StyleSheet.create({ picture: { position: 'absolute', top: 0 } });
