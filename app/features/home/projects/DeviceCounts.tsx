import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { TypeCount } from './projectState';

/** Online and all of one kind. Amber: some are missing; red: all are. */
const Count = ({ icon, name, online, total }: Omit<TypeCount, 'key'>) => {
  const missing = online < total;
  const alarm = missing ? (online ? Colors.warning5 : Colors.danger5) : undefined;
  return (
    <View
      accessible
      role="img"
      aria-label={`${name} ${I18n.t('components.onlineOf', { online, all: total })}`}
      style={styles.count}
    >
      <Iconfont name={icon} size={18} color={alarm ?? (total ? Colors.primary5 : Colors.text3)} />
      <Text style={type.note}>
        <Text style={[styles.online, alarm && { color: alarm }]}>{online}</Text>/{total}
      </Text>
    </View>
  );
};

type Props = { counts: TypeCount[]; style?: StyleProp<ViewStyle> };

export const DeviceCounts = ({ counts, style }: Props) => (
  <View style={[styles.counts, style]}>
    {counts.map(({ key, ...count }) => (
      <Count key={key} {...count} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  counts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 18, rowGap: space.s },
  count: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  online: { color: Colors.text1, fontWeight: '700' },
});
