import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

/** Makes a web view fill the available space, unless it has a height. */
export const frameStyle = (style: StyleProp<ViewStyle>): StyleProp<ViewStyle> =>
  StyleSheet.flatten(style)?.height === undefined ? [{ flex: 1 }, style] : style;
