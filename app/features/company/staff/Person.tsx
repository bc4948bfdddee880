import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { IconTile } from '#/components/screen/IconTile';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Props = {
  name: string;
  note?: string;
  size?: number;
  /** The page is about this person. */
  isHead?: boolean;
  /** Below the name and the note. */
  children?: ReactNode;
};

/** Lets a long mail address break before its "@" and the dots after it. */
export const breakable = (text: string) => text.replace(/@\S+/, (host) => host.replace(/[@.]/g, '\u200B$&'));

export const Person = ({ name, note, size = 60, isHead, children }: Props) => (
  <View style={styles.person}>
    <IconTile name="account" size={size} round />
    <View style={styles.words}>
      <Text style={isHead ? type.title : type.name}>{breakable(name)}</Text>
      {note ? <Text style={isHead ? styles.note : type.note}>{note}</Text> : null}
      {children}
    </View>
  </View>
);

const styles = StyleSheet.create({
  person: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  note: { ...type.text, color: Colors.text2 },
});
