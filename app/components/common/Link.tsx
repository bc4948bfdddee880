import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { navigate, reset } from '#/core/navigation';
import { openLink } from '#/platform/links';
import { Press } from '../kit/Press';

type Props = {
  value?: string;
  /** A route, or an address of the web. */
  to: string;
  params?: object;
  /** The route replaces all open screens. */
  reset?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  children?: ReactNode;
};

export function Link({ value, to, params, reset: alone = false, style, textStyle, children }: Props) {
  const go = () => {
    if (to.includes('://')) openLink(to).catch((error) => console.warn('The link could not be opened.', error));
    else if (alone) reset([{ routeName: to, params }]);
    else navigate(to, params);
  };
  return (
    <Press role="link" reach={12} onPress={go} style={style}>
      <Text style={[styles.text, textStyle]}>{value ?? children}</Text>
    </Press>
  );
}

const styles = StyleSheet.create({ text: { fontSize: 14, lineHeight: 20, color: Colors.blue1 } });
