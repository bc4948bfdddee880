/*
 * Gives gallery screens their common frame: one component passes the title to the header and wraps
 * the content in a screen, the other puts controls on a titled card. The card also offers its
 * title as a field label through context, so a control inside can read it without a prop.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useHeader } from '../header/useHeader';
import { Card } from '../screen/Card';
import { FieldContext } from '../screen/fieldContext';
import { Screen } from '../screen/Screen';
import { space } from '../theme';

/** One screen of the gallery. */
export function DemoScreen({ title, right, children }: { title: string; right?: ReactNode; children: ReactNode }) {
  useHeader({ title, right });
  return <Screen>{children}</Screen>;
}

/**
 * `style` comes last in the style array, so it overrides both the default gap and what `row` adds.
 */
type Props = { title?: string; row?: boolean; style?: StyleProp<ViewStyle>; children: ReactNode };

/** One control in its states. */
export const Sample = ({ title, row, style, children }: Props) => (
  <Card title={title}>
    <View style={[styles.samples, row && styles.row, style]}>
      <FieldContext.Provider value={{ label: title }}>{children}</FieldContext.Provider>
    </View>
  </Card>
);

const styles = StyleSheet.create({
  samples: { gap: space.m },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
});
