import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { breakable } from '../staff/Person';

const marks = { primary: 'clock', success: 'chenggong', danger: 'alert-circle' };

type Props = {
  name?: string;
  /** Below the name, such as the company. */
  lines: string[];
  tone: keyof typeof marks;
  status: string;
  /** What comes next, or a reason. */
  notes?: string[];
  /** At the right of the person. */
  children?: ReactNode;
};

/** A card with the person to whom the user has sent a request, and the state of the request. */
export const RequestCard = ({ name, lines, tone, status, notes = [], children }: Props) => (
  <Card>
    <View style={styles.row}>
      <IconTile name="account" size={48} round style={tone === 'primary' && styles.open} />
      <View style={styles.words}>
        {name ? <Text style={type.header}>{breakable(name)}</Text> : null}
        {lines.filter(Boolean).map((line) => (
          <Text key={line} style={name ? styles.text : type.label}>
            {line}
          </Text>
        ))}
      </View>
      {children}
    </View>
    <View style={styles.status}>
      <Iconfont name={marks[tone]} size={20} color={tones[tone].text} />
      <View style={styles.words}>
        <Text style={[type.label, { color: tones[tone].text }]}>{status}</Text>
        {notes.filter(Boolean).map((note) => (
          <Text key={note} style={styles.text}>
            {note}
          </Text>
        ))}
      </View>
    </View>
  </Card>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  status: { flexDirection: 'row', gap: space.s },
  words: { flex: 1, gap: 2 },
  text: { ...type.text, color: Colors.text2 },
  open: { opacity: 0.5 },
});
