import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { DeviceCount } from '#/components/screen/DeviceCount';
import { space } from '#/components/theme';
import type { TypeCount } from './projectState';

type Props = { counts: TypeCount[]; style?: StyleProp<ViewStyle> };

export const DeviceCounts = ({ counts, style }: Props) => (
  <View style={[styles.counts, style]}>
    {counts.map(({ key, total, ...count }) => (
      <DeviceCount key={key} {...count} all={total} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  counts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 18, rowGap: space.s },
});
