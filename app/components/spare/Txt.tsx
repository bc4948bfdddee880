/*
 * Makes a set of text components, each from one fixed style.
 */
import { Text, type TextProps, type TextStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';

/**
 * The caller's props override the defaults, such as the two-line limit of `H4`, while his `style`
 * is added after the preset one instead of replacing it.
 */
const preset = (style: TextStyle, defaults?: TextProps) => (props: TextProps) => (
  <Text {...defaults} {...props} style={[style, props.style]} />
);

/** Texts of a fixed size and colour for headings, body and tips. */
export const Txt = {
  H1: preset({ fontSize: 40, color: Colors.primary5 }),
  H2: preset({ fontSize: 16, color: 'black' }),
  H3: preset({ fontSize: 14, color: 'black' }),
  H4: preset({ fontSize: 12, color: 'black' }, { numberOfLines: 2 }),
  Section: preset({ fontSize: 13, color: '#777777' }),
  Tip: preset({ fontSize: 13, color: '#999999' }),
};
