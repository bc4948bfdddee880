import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { radius, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Props = { number: number; small?: boolean };

/** An access point at its numbered place. */
export const PlaceIcon = ({ number, small }: Props) => (
  <View style={[styles.tile, small && styles.small]}>
    <Iconfont name="gaomixing" size={small ? 14 : 22} color={tones.primary.text} />
    <Text style={small ? styles.smallNumber : type.name}>{number}</Text>
  </View>
);

const styles = StyleSheet.create({
  tile: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    width: 56,
    height: 44,
    borderRadius: radius.tile,
    backgroundColor: Colors.primary1,
  },
  small: { width: 32, height: 24, gap: 2, borderRadius: 6 },
  smallNumber: { ...type.note, fontWeight: '600' },
});
