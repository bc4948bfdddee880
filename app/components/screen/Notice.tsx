import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { radius, space, type Tone, tones, type } from '../theme';

type Props = {
  text: string;
  tone?: Exclude<Tone, 'neutral'>;
  icon?: IconName | (string & {});
  action?: string;
  onAction?: () => void;
  /** The button changes nothing, such as one that reads again. It works in a locked form, too. */
  onlyShows?: boolean;
};

const icons = {
  primary: 'shuoming',
  success: 'chenggong',
  warning: 'alert-circle-outline',
  danger: 'alert-circle-outline',
};

/** Something the user should know about this page, perhaps with a button that mends it. */
export const Notice = ({ text, tone = 'warning', icon = icons[tone], action, onAction, onlyShows }: Props) => (
  <View role={tone === 'danger' ? 'alert' : 'status'} style={[styles.notice, { backgroundColor: tones[tone].ground }]}>
    <Iconfont name={icon} size={20} color={tones[tone].text} />
    <Text style={styles.text}>{text}</Text>
    {action && onAction ? (
      <Press onlyShows={onlyShows} reach={12} onPress={onAction} style={styles.action}>
        <Text style={[type.label, { color: tones[tone].text }]}>{action}</Text>
      </Press>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    paddingHorizontal: space.m,
    paddingVertical: space.m,
    borderRadius: radius.card,
  },
  text: { ...type.text, color: Colors.text1, flex: 1 },
  // Most notices stand at the foot of the page and grow upwards.
  action: { alignSelf: 'flex-end' },
});
