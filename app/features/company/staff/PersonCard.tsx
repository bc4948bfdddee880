/*
 * Puts a person in a card, in the larger text of a page's head, with a badge below the words and
 * room for a button beside them.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { space } from '#/components/theme';
import { Person } from './Person';

type Props = {
  name: string;
  note?: string;
  badge?: ReactNode;
  /** At the right: a button to call or to write. */
  children?: ReactNode;
};

export const PersonCard = ({ name, note, badge, children }: Props) => (
  <Card>
    <View style={styles.line}>
      <Person name={name} note={note} isHead>
        {badge}
      </Person>
      {children}
    </View>
  </Card>
);

/**
 * Person takes the free width by its own `flex: 1`, which pushes the children to the right edge.
 */
const styles = StyleSheet.create({ line: { flexDirection: 'row', alignItems: 'center', gap: space.m } });
