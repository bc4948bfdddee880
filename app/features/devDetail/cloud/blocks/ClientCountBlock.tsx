import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { space, type } from '#/components/theme';
import { figureOf } from './figureOf';

type Props = {
  /** Above the counts: whether the device is online. */
  head?: ReactNode;
  counts: { label: string; value: unknown }[];
};

export const ClientCountBlock = ({ head, counts }: Props) => (
  <View style={styles.counts}>
    {head}
    {counts.map(({ label, value }) => (
      <View key={label} accessible>
        <Text style={type.note}>{label}</Text>
        <Text style={type.title}>{figureOf(value) ?? '–'}</Text>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({ counts: { gap: space.s } });
