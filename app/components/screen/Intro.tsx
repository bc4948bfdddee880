/*
 * Shows a round icon tile and a centred text in one card. The tile derives the icon's size from
 * its own: 72 × 0.55 is 39.6, rounded to 40. Its tone stays the default.
 */
import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import type { IconName } from '../icon/Iconfont';
import { space, type } from '../theme';
import { Card } from './Card';
import { IconTile } from './IconTile';

/** Says what a tool will do, before it is started. */
export const Intro = ({ icon, text }: { icon: IconName; text: string }) => (
  <Card style={styles.card}>
    <IconTile name={icon} size={72} round />
    <Text style={styles.text}>{text}</Text>
  </Card>
);

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: space.l, paddingVertical: space.xl },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
