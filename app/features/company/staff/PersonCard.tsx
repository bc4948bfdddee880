import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Props = {
  name: string;
  note?: string;
  /** At the right: a way to reach him. */
  children?: ReactNode;
};

/** Whom a page is about. */
export const PersonCard = ({ name, note, children }: Props) => (
  <Card>
    <View style={styles.person}>
      <IconTile name="account" size={60} round />
      <View style={styles.words}>
        <Text style={type.title}>{name}</Text>
        {note ? <Text style={styles.note}>{note}</Text> : null}
      </View>
      {children}
    </View>
  </Card>
);

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  note: { ...type.text, color: Colors.text2 },
});
