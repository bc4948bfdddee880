/*
 * Draws the fixed parts of a poster as vector graphics: its title, the plain background and the
 * cartoon with the stand. Each drawing has its own coordinate system, given by its `viewBox`, so
 * the numbers inside are no screen sizes and the same shapes serve for all poster sizes. `Ground`
 * and `Stand` go through `Art`, which fills the given area, and share `Waves`, which takes its
 * stroke colour from the group around it.
 */
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Circle, Ellipse, G, Path, Rect, Text } from 'react-native-svg';
import { GradientRect } from '#/components/picture/GradientRect';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { width: number; height: number; style?: StyleProp<ViewStyle> };

/**
 * "slice" scales the drawing until it covers the whole area and cuts off what sticks out, so other
 * proportions leave no empty strips. `aria-hidden` keeps the decoration from screen readers.
 */
const Art = ({ box, children, ...size }: Props & { box: string; children: ReactNode }) => (
  <Svg viewBox={box} preserveAspectRatio="xMidYMid slice" aria-hidden {...size}>
    {children}
  </Svg>
);

/** The arcs of a Wi-Fi symbol, above their centre `x`, `y`. */
const Waves = ({ x, y, radii, width }: { x: number; y: number; radii: number[]; width: number }) => (
  <>
    {radii.map((r) => {
      // The arc's ends lie at 45° to the left and right above the centre, so both their offsets
      // are r / √2. For a radius of 12 that is about 8.49.
      const side = r * Math.SQRT1_2;
      // Runs clockwise over the top as a quarter circle. With the centre 48, 56 and radius 12 it
      // goes from about 39.5, 47.5 to 56.5, 47.5.
      const arc = `M${x - side} ${y - side}A${r} ${r} 0 0 1 ${x + side} ${y - side}`;
      // The radius is the key, so `radii` must not hold the same value twice.
      return <Path key={r} d={arc} fill="none" strokeWidth={width} strokeLinecap="round" />;
    })}
  </>
);

/** Draws a poster's title as a picture, so that it has the same width in all sizes. */
export const Title = ({ color, ...size }: Props & { color: string }) => (
  <Svg viewBox="0 0 421 47" aria-hidden {...size}>
    <Text
      x={210}
      y={36}
      fontSize={38}
      fontWeight="700"
      fontFamily="System, -apple-system, Roboto, Arial, sans-serif"
      fill={color}
      textAnchor="middle"
    >
      {I18n.t('scanConnectWifi.posterTitle')}
    </Text>
  </Svg>
);

/** Draws the background of the plain poster. */
export const Ground = (props: Props) => (
  <Art box="0 0 557 742" {...props}>
    <GradientRect width={557} height={742} colors={[Colors.primary6, '#3F7DF0']} to={[0.3, 1]} />
    <G stroke={Colors.white} opacity={0.1}>
      <Waves x={278} y={760} radii={[150, 250, 350, 450, 550]} width={34} />
    </G>
  </Art>
);

/**
 * Positions of the awning's stripes. Each stripe runs from x - 3 to x + 21, so the step of 24 must
 * equal the stripe's width or gaps appear. Together they cover 95 to 215, under the rail from 91
 * to 221. The colours alternate by index, so with five stripes the outer two match.
 */
const AWNING = [98, 122, 146, 170, 194];

/**
 * Draws the picture of the cartoon poster: a stand with a board on which the code hangs, and the waiter who points at
 * it.
 */
export const Stand = (props: Props) => (
  <Art box="0 0 230 216" {...props}>
    <Ellipse cx={115} cy={207} rx={108} ry={7} fill={Colors.primary1} />
    <Rect x={102} y={60} width={6} height={146} rx={3} fill={Colors.primary6} />
    <Rect x={206} y={60} width={6} height={146} rx={3} fill={Colors.primary6} />
    <Rect x={98} y={72} width={118} height={122} rx={8} fill={Colors.primary5} />
    {AWNING.map((x, index) => (
      <Path
        key={x}
        d={`M${x - 3} 36h24v26a12 12 0 0 1 -24 0z`}
        fill={index % 2 ? Colors.white : Colors.warning3}
        stroke={Colors.warning3}
        strokeWidth={1.5}
      />
    ))}
    <Rect x={91} y={30} width={130} height={8} rx={4} fill={Colors.warning5} />
    <G stroke={Colors.primary5}>
      <Waves x={48} y={56} radii={[12, 22, 32]} width={5} />
    </G>
    <Circle cx={48} cy={50} r={4} fill={Colors.primary5} />
    <Path d="M34 196v-34h12v34zM52 196v-34h12v34z" fill={Colors.text1} />
    <Path d="M32 200h15v-6h-11zM52 200h16l-4 -6h-12z" fill={Colors.text0} />
    <Path d="M27 124a10 10 0 0 1 10 -10h24a10 10 0 0 1 10 10v44h-44z" fill={Colors.line2} />
    <Path d="M35 128h28v46h-28z" fill={Colors.success5} />
    <Path d="M36 114l4 16M62 114l-4 16" stroke={Colors.success5} strokeWidth={4} />
    <Path d="M66 122L92 108" stroke={Colors.line1} strokeWidth={10} strokeLinecap="round" />
    <Circle cx={96} cy={106} r={6} fill="#F2C39B" />
    <Path d="M31 122L22 148L32 160" fill="none" stroke={Colors.line1} strokeWidth={10} strokeLinejoin="round" />
    <Circle cx={34} cy={161} r={6} fill="#F2C39B" />
    <Rect x={44} y={102} width={10} height={14} fill="#E5AF82" />
    <Circle cx={49} cy={90} r={17} fill="#F2C39B" />
    <Path d="M31 90a18 18 0 0 1 36 -4c-8 -1 -14 -4 -18 -8c-3 6 -9 10 -18 12z" fill="#5B3A21" />
    <Circle cx={44} cy={92} r={1.8} fill={Colors.text0} />
    <Circle cx={56} cy={92} r={1.8} fill={Colors.text0} />
    <Path d="M45 98q5 5 10 0" fill="none" stroke={Colors.text0} strokeWidth={1.8} strokeLinecap="round" />
  </Art>
);
