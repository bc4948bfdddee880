import { memo } from 'react';
import { ActivityIndicator, type ColorValue, type StyleProp, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { glyphs } from './glyphs';
import { type OutlineName, outlines } from './outlines';

export type IconName = keyof typeof glyphs | OutlineName;

type Props = {
  /** Data tables hold names as plain texts; one that is unknown shows a general mark. */
  name: IconName | (string & {});
  size?: number;
  color?: ColorValue;
  style?: StyleProp<ViewStyle>;
};

/** The path of an icon on a field of 24 by 24, for drawings that hold one. */
export const outlineOf = (name: string) => {
  const outline = Object.hasOwn(glyphs, name) ? glyphs[name as keyof typeof glyphs] : name;
  return Object.hasOwn(outlines, outline) ? outlines[outline as OutlineName] : outlines.puzzle;
};

const steady: ViewStyle = { flexShrink: 0 };

/** A one-colour icon. It says nothing to a screen reader: what it stands on carries the name. */
export const Iconfont = memo(({ name, size = 24, color = Colors.text1, style }: Props) =>
  name === 'loading' ? (
    <ActivityIndicator size={size} color={color} style={style} />
  ) : (
    <Svg width={size} height={size} viewBox="0 0 24 24" style={[steady, style]} aria-hidden>
      <Path d={outlineOf(name)} fill={color} />
    </Svg>
  ),
);
