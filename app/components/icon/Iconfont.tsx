import { memo } from 'react';
import { ActivityIndicator, type ColorValue, type StyleProp, type ViewStyle } from 'react-native';
import Svg from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { glyphs } from './glyphs';
import { IconPath } from './iconPath';
import { type OutlineName, outlines } from './outlines';

export type IconName = keyof typeof glyphs | OutlineName;

type Props = {
  /** Any text, because data tables hold names. An unknown one shows a general icon. */
  name: IconName | (string & {});
  size?: number;
  color?: ColorValue;
  style?: StyleProp<ViewStyle>;
};

/** Returns an icon's path on a field of 24 by 24, for use in a drawing. */
export const outlineOf = (name: string) => {
  const outline = Object.hasOwn(glyphs, name) ? glyphs[name as keyof typeof glyphs] : name;
  return Object.hasOwn(outlines, outline) ? outlines[outline as OutlineName] : outlines.puzzle;
};

const steady: ViewStyle = { flexShrink: 0 };

/** A one-colour icon. Screen readers skip it: the control around it has the name. */
export const Iconfont = memo(({ name, size = 24, color = Colors.text1, style }: Props) =>
  name === 'loading' ? (
    <ActivityIndicator size={size} color={color} style={style} />
  ) : (
    <Svg width={size} height={size} viewBox="0 0 24 24" style={[steady, style]} aria-hidden>
      <IconPath d={outlineOf(name)} fill={color} />
    </Svg>
  ),
);
