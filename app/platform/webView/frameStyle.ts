import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

/** A web view fills what room there is, unless it was given a height. */
export const frameStyle = (style: StyleProp<ViewStyle>): StyleProp<ViewStyle> =>
  StyleSheet.flatten(style)?.height === undefined ? [{ flex: 1 }, style] : style;
