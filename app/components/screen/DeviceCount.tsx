import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { tones, type } from '../theme';

type Count = { name?: string; online: number; all?: number };
type Props = Count & { icon?: IconName | (string & {}) };

/** What a screen reader says. */
export const saidCount = ({ name = '', online, all }: Count): string =>
  `${name} ${all === undefined ? online : I18n.t('components.onlineOf', { online, all })}`.trim();

/**
 * "online/all": amber if some devices are offline, red if all are, grey if there are none. Without `all`, only one
 * number is shown, because it isn't known which devices are online.
 */
export function DeviceCount({ icon, name, online, all }: Props) {
  const areSomeOffline = all !== undefined && online < all;
  let color: string = all ? Colors.primary5 : Colors.text2;
  if (areSomeOffline) color = online ? tones.warning.text : tones.danger.text;
  return (
    <View accessible role="img" aria-label={saidCount({ name, online, all })} style={styles.count}>
      {icon ? <Iconfont name={icon} size={18} color={color} /> : null}
      <Text style={type.note}>
        <Text style={[styles.online, areSomeOffline && { color }]}>{online}</Text>
        {all === undefined ? null : `/${all}`}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  count: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  online: { color: Colors.text1, fontWeight: '700' },
});
