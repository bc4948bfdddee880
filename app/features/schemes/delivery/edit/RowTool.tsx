import { StyleSheet } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { size, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Props = { icon: string; label: string; disabled?: boolean; onPress: () => void };

/** What can be done with a row, at its end. */
export const RowTool = ({ icon, label, disabled, onPress }: Props) => (
  <Press aria-label={label} disabled={disabled} onPress={onPress} style={styles.tool}>
    <Iconfont name={icon} size={20} color={Colors.text2} />
  </Press>
);

const styles = StyleSheet.create({
  tool: {
    width: size.touch,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    marginRight: -space.m,
  },
});
