import { type DimensionValue, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';

type Props = {
  /** How many dashes. */
  len: number;
  width?: DimensionValue;
  backgroundColor?: string;
  dashItem?: StyleProp<ViewStyle>;
  dashLine?: StyleProp<ViewStyle>;
  /** The link is broken: a mark stands in its middle. */
  isFault?: boolean;
};

/** A dashed line between two nodes. */
export function DashLine({ len, width, backgroundColor = Colors.text3, dashItem, dashLine, isFault }: Props) {
  const faultIndex = isFault ? Math.ceil(len / 2) : -1;
  return (
    <View style={[styles.row, { width }, dashLine]}>
      {Array.from({ length: len }, (_, index) =>
        index === faultIndex ? (
          <Iconfont key="fault" name="shan" size={30} color={Colors.text3} style={styles.fault} />
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: the dashes are all alike
          <View key={index} style={[styles.dash, { backgroundColor }, dashItem]} />
        ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  dash: { flex: 1, height: 1, minWidth: 0.5, marginRight: 1 },
  fault: { marginHorizontal: 5 },
});
