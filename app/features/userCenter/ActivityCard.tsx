import { StyleSheet, Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { space, type } from '#/components/theme';

type Props = { icon: string; title: string; text: string; onPress: () => void; half?: boolean };

/** One of a partner's activities. `half`: two cards stand side by side. */
export const ActivityCard = ({ icon, title, text, onPress, half }: Props) => (
  <Card onPress={onPress} style={[styles.card, half && styles.half]}>
    <IconTile name={icon} />
    <Text style={type.header}>{title}</Text>
    <Text style={type.note}>{text}</Text>
  </Card>
);

const styles = StyleSheet.create({ card: { gap: space.xs }, half: { flex: 1 } });
