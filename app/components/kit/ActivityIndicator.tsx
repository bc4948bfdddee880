import { StyleSheet, Text, View, ActivityIndicator as Wheel } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { space, type } from '../theme';

type Props = { text?: string; animating?: boolean; size?: 'small' | 'large'; color?: string };

/** A spinner with an optional text. */
export const ActivityIndicator = ({ text, animating = true, size = 'small', color = Colors.primary5 }: Props) =>
  animating ? (
    <View role="status" style={styles.row}>
      <Wheel aria-label={text || I18n.t('Common.loading')} size={size} color={color} />
      {text ? <Text style={styles.text}>{text}</Text> : null}
    </View>
  ) : null;

const styles = StyleSheet.create({
  row: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: space.s },
  text: { ...type.text, flexShrink: 1, color: Colors.text2 },
});
