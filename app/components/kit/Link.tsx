import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { navigateByName, type OpenRoute, type RouteName, type Routes, reset } from '#/core/navigation';
import { openLink } from '#/platform/links';
import { lineOf } from '../theme';
import { Press } from './Press';

type Props<Name extends RouteName> = {
  value?: string;
  /** A route name, or a web address. */
  to: Name | `${string}://${string}`;
  params?: Routes[Name];
  /** Replaces all open screens by the route. */
  reset?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  children?: ReactNode;
};

export function Link<Name extends RouteName>(props: Props<Name>) {
  const { value, to, params, reset: replacesAll = false, style, textStyle, children } = props;
  const go = () => {
    if (to.includes('://')) openLink(to).catch((error) => console.warn('The link could not be opened.', error));
    else if (replacesAll) reset([{ routeName: to, params } as unknown as OpenRoute]);
    else navigateByName(to, params as object | undefined);
  };
  return (
    <Press role="link" reach={12} onPress={go} style={style}>
      <Text style={[styles.text, textStyle]}>{value ?? children}</Text>
    </Press>
  );
}

const styles = StyleSheet.create({
  text: { fontWeight: '400', fontSize: 14, lineHeight: lineOf(20), color: Colors.blue1 },
});
