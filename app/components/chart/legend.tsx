import type { ReactNode } from 'react';
import { StyleSheet, Text, View, type ViewProps } from 'react-native';
import { AXIS_COLOR } from './axisStyle';

type SignProps = { color: string; children?: ReactNode };

/** The legend under a chart. */
export const SignGroup = (props: ViewProps) => <View style={styles.group} {...props} />;

const Label = ({ children }: { children?: ReactNode }) => <Text style={styles.label}>{children}</Text>;

export const BarSign = ({ color, children }: SignProps) => (
  <View style={styles.sign}>
    <View style={[styles.block, { backgroundColor: color }]} />
    <Label>{children}</Label>
  </View>
);

export const LineSign = ({ color, children }: SignProps) => (
  <View style={styles.sign}>
    <View style={[styles.dash, { backgroundColor: color }]} />
    <View style={[styles.ring, { borderColor: color }]} />
    <View style={[styles.dash, { backgroundColor: color }]} />
    <Label>{children}</Label>
  </View>
);

const styles = StyleSheet.create({
  group: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
  sign: { flexDirection: 'row', alignItems: 'center', marginHorizontal: 4 },
  block: { width: 15, height: 10, borderRadius: 2 },
  dash: { width: 4, height: 1 },
  ring: { width: 8, height: 8, borderWidth: 1, borderRadius: 4 },
  label: { marginLeft: 4, fontWeight: '400', fontSize: 10, color: AXIS_COLOR },
});
